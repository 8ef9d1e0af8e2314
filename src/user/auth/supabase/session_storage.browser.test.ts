/*
 * Checks the session storage against the browser's own IndexedDB: what lies there is sealed, and a
 * box that can't be used is replaced without an error reaching the caller. The tests go behind the
 * storage's back by opening the same database themselves, to look at the bytes or to spoil them.
 */
import { expect, test } from 'vitest';
import { answerOf } from '~/base/indexed_db.ts';
import { supabaseSessionStorage as storage } from './session_storage.ts';

/**
 * Opens whatever version exists, so the storage must have made the box before. The caller closes
 * the database: a connection left open would block the deletion with which the storage renews a
 * box.
 */
const openBox = async () => {
  const opening = indexedDB.open('supabase_auth');
  const database = await answerOf(opening);
  return {
    database,
    box: database
      .transaction(database.objectStoreNames, 'readwrite')
      .objectStore(database.objectStoreNames[0]!),
  };
};

test('a session is kept as nobody can read it, until it is removed', async () => {
  await storage.setItem('session', 'first');
  await storage.setItem('session', 'topsecret');
  expect(await storage.getItem('session')).toBe('topsecret');
  const { database, box } = await openBox();
  const [sealed] = await answerOf<Uint8Array[]>(box.getAll());
  database.close();
  expect(new TextDecoder().decode(sealed)).not.toContain('topsecret');
  await storage.removeItem('session');
  expect(await storage.getItem('session')).toBeNull();
});

test('one that can’t be read counts as signed out, and the next one is kept', async () => {
  await storage.setItem('session', 'old');
  const { database, box } = await openBox();
  await answerOf(box.put(new Uint8Array(40), 'session'));
  database.close();
  expect(await storage.getItem('session')).toBeNull();
  await storage.setItem('session', 'new');
  expect(await storage.getItem('session')).toBe('new');
});

test('a box without its shelf is made anew', async () => {
  await answerOf(indexedDB.deleteDatabase('supabase_auth'));
  // Version 1 now exists without an object store. The storage also asks for version 1, so no
  // upgrade runs, its transaction throws, and only deleting the database helps.
  (await answerOf(indexedDB.open('supabase_auth', 1))).close();
  expect(await storage.getItem('session')).toBeNull();
  await storage.setItem('session', 'new');
  expect(await storage.getItem('session')).toBe('new');
});
