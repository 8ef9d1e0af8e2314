/*
 * Holds the hand-written tables of events and notifications against fixed counts and the generated
 * schemas, and checks that the log masks what the schemas mark as secret. No core runs for it; all
 * is read from descriptors.
 */
import type { DescMessage } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { secretNames } from '~/base/text_of.ts';
import {
  DatabaseNotificationSchema,
  DocumentNotificationSchema,
  FolderNotificationSchema,
  UserNotificationSchema,
} from '~proto/notification_pb.ts';
import { coreEvents } from './events.ts';
import { notificationKinds } from './notifications.ts';

const events = Object.values(coreEvents);

test('all events of the core are there', () => {
  // An event that is added or removed has to change these numbers too.
  expect(events).toHaveLength(100);
  expect(events.filter(({ payload }) => payload === null)).toHaveLength(17);
  expect(events.filter(({ answer }) => answer === null)).toHaveLength(50);
});

test('every kind of notification is there once, under its own source', () => {
  const listed = [
    FolderNotificationSchema,
    DatabaseNotificationSchema,
    DocumentNotificationSchema,
    UserNotificationSchema,
  ].flatMap((kinds) => {
    // 'FolderNotification' becomes 'Folder', the source that the table uses.
    const source = kinds.name.replace('Notification', '');
    return kinds.values.map(({ localName, number }) => [
      localName === 'Unknown' ? `${source}Unknown` : localName,
      source,
      number,
    ]);
  });
  // Order counts as well: the table has to follow the enums, source by source.
  expect(Object.entries(notificationKinds).map(([name, { source, ty }]) => [name, source, ty])).toEqual(
    listed,
  );
});

test('every secret member of a message is masked in the log', () => {
  const secrets = new Set<string>();
  // Ends the walk where messages contain each other or themselves.
  const seen = new Set<DescMessage>();
  const visit = (message: DescMessage | null | undefined) => {
    if (!message || seen.has(message)) return;
    seen.add(message);
    for (const field of message.fields) {
      if (field.proto.options?.debugRedact) secrets.add(field.localName);
      visit(field.message);
    }
  };
  for (const { payload, answer } of events) [payload, answer].forEach(visit);
  for (const { payload } of Object.values(notificationKinds)) visit(payload);
  // Without one known find, a walk that finds nothing would pass.
  expect(secrets).toContain('password');
  expect([...secrets].filter((name) => !secretNames.has(name))).toEqual([]);
});
