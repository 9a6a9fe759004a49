# Puts the city of WORLD into the asset folder TARGET, and lists its files in MANIFEST. TOOL builds it only if the cache
# has none for the present contents of the files listed in INPUTS, so presets and checkouts share one result.

set(kept_results 12) # of each world, the last used

if(DEFINED ENV{XDG_CACHE_HOME})
    set(cache $ENV{XDG_CACHE_HOME}/varnholt/worlds/${WORLD})
else()
    set(cache $ENV{HOME}/.cache/varnholt/worlds/${WORLD})
endif()

file(READ ${INPUTS} inputs)
foreach(input IN LISTS inputs)
    file(SHA256 ${input} contents)
    file(RELATIVE_PATH name ${SOURCES} ${input})
    string(APPEND listing "${name} ${contents}\n")
endforeach()
string(SHA256 digest "${listing}")
set(result ${cache}/${digest})

# A lock for each result: who needs the same city waits for it, and who needs another does not.
file(LOCK ${result}.lock)
if(NOT EXISTS ${result})
    # Beside and renamed, so that a build that is stopped leaves no half of a city.
    file(REMOVE_RECURSE ${result}.unfinished)
    execute_process(COMMAND ${TOOL} build ${WORLD} ${result}.unfinished COMMAND_ERROR_IS_FATAL ANY)
    file(RENAME ${result}.unfinished ${result})
endif()
file(TOUCH_NOCREATE ${result})

if(EXISTS ${MANIFEST})
    file(READ ${MANIFEST} old_files)
    list(TRANSFORM old_files PREPEND ${TARGET}/)
    file(REMOVE ${MANIFEST} ${old_files})
endif()
file(COPY ${result}/ DESTINATION ${TARGET})
file(GLOB_RECURSE files RELATIVE ${result} ${result}/*)
file(WRITE ${MANIFEST} "${files}")

file(GLOB results ${cache}/*)
list(FILTER results INCLUDE REGEX "/[0-9a-f]+$")
foreach(folder IN LISTS results)
    file(TIMESTAMP ${folder} used "%s")
    list(APPEND by_use "${used} ${folder}")
endforeach()
list(SORT by_use COMPARE NATURAL ORDER DESCENDING)
list(LENGTH by_use count)
if(count GREATER kept_results)
    list(SUBLIST by_use ${kept_results} -1 unused)
    list(TRANSFORM unused REPLACE "^[0-9]+ " "")
    list(TRANSFORM unused APPEND .lock OUTPUT_VARIABLE locks)
    file(REMOVE_RECURSE ${unused} ${locks})
endif()
