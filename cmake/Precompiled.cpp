// Carries the precompiled header that all targets share (see Modules.cmake).
