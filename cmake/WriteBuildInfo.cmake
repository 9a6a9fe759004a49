# A script: writes the file OUTPUT, in which a build with the number NUMBER describes itself.
# Branch and commit stay empty outside a git checkout.

execute_process(COMMAND git branch --show-current OUTPUT_VARIABLE branch OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
execute_process(COMMAND git rev-parse HEAD OUTPUT_VARIABLE commit OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
string(REPLACE "\"" "\\\"" branch "${branch}")

set(seconds_from_1601_to_1970 11644473600)
set(ticks_per_second 10000000)
string(TIMESTAMP now "%s" UTC)
math(EXPR ticks "(${now} + ${seconds_from_1601_to_1970}) * ${ticks_per_second}")

file(WRITE ${OUTPUT} "{
    \"_buildTimestamp\": ${ticks},
    \"BuildNumber\": \"${NUMBER}\",
    \"BranchName\": \"${branch}\",
    \"CommitHash\": \"${commit}\"
}
")
