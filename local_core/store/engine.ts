/** The SQLite engine. It rarely changes, so it is a file of its own that an update of the app leaves alone. */
export { default } from '@sqlite.org/sqlite-wasm';
