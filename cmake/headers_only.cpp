// Stands in where a folder has headers only: a static library needs a source.
