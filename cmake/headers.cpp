// Compiled headers need a file to go with.
