// What the database has learned since its tables were first made. Each statement runs once on every database, in this
// order; its place in the list is its number, so a new one goes to the end and none is ever changed or taken out.
// The last release's servers work on for minutes beside the new ones: a new column has a default or may be null, and
// nothing that they read goes away. A whole new table needs no line here: its family makes it.
export const CHANGES: string[] = [];
