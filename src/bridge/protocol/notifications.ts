/*
 * Lists the changes that the core can report, and ties each name to a source, a number and the
 * schema of the message that comes with it. The numbers come from the generated enums and the
 * schemas from the generated message files, so a kind is put together here but defined there.
 * `kindsOf` makes one builder for each source, the builders fill the table once when the module
 * loads, and the two types after the table are read off it. That way the name of a kind is enough
 * for the type check to know what its listener receives. Nothing is decoded or delivered here.
 */
import type { DescMessage, MessageShape } from '@bufbuild/protobuf';
import { CloudSettingPBSchema } from '~proto/cloud_pb.ts';
import { DatabaseLayoutSettingPBSchema, DatabaseViewSettingPBSchema } from '~proto/database_pb.ts';
import { DocEventPBSchema, DocumentSyncStatePBSchema } from '~proto/document_pb.ts';
import { DatabaseFieldChangesetPBSchema, FieldPBSchema, FieldSettingsPBSchema } from '~proto/field_pb.ts';
import {
  FilterChangesetNotificationPBSchema,
  GroupChangesPBSchema,
  GroupRowsNotificationPBSchema,
  SortChangesetNotificationPBSchema,
} from '~proto/filter_sort_group_pb.ts';
import {
  ChildViewUpdatePBSchema,
  DeletedViewPBSchema,
  RepeatedTrashPBSchema,
  RepeatedViewIdPBSchema,
  RepeatedViewPBSchema,
  ViewPBSchema,
  WorkspacePBSchema,
} from '~proto/folder_pb.ts';
import {
  DatabaseNotification,
  DocumentNotification,
  FolderNotification,
  UserNotification,
} from '~proto/notification_pb.ts';
import {
  ReorderAllRowsPBSchema,
  ReorderSingleRowPBSchema,
  RowMetaPBSchema,
  RowsChangePBSchema,
  RowsVisibilityChangePBSchema,
} from '~proto/row_pb.ts';
import { AuthStateChangedPBSchema, UserProfilePBSchema } from '~proto/user_pb.ts';

/** The parts of the core that report changes; each counts its kinds for itself, so numbers recur. */
type NotificationSource = 'Folder' | 'Database' | 'Document' | 'User';

/**
 * Takes its arguments in two calls, so that the source is given once and number and schema once
 * for each entry. `P` is inferred from the argument: an entry keeps the type of its very own
 * schema, or `null`, and `NotificationOf` depends on that. Were `payload` typed as plain
 * `DescMessage | null`, all listeners would be given the same vague type. `ty` is a plain number,
 * so the type check doesn't notice a folder number that is handed to `database`; the test in
 * `protocol.test.ts` does, because it compares source and number with the enums.
 */
const kindsOf =
  <S extends NotificationSource>(source: S) =>
  <P extends DescMessage | null>(ty: number, payload: P) => ({ source, ty, payload });

/**
 * `folder(FolderNotification.DidUpdateView, ViewPBSchema)` gives an object with `source:
 * 'Folder'`, the enum's number as `ty`, and the schema as `payload`. Source and number belong
 * together: whoever looks a kind up by its number alone can end up with that of another source.
 */
const folder = kindsOf('Folder');
const database = kindsOf('Database');
/**
 * In this module the name hides the browser's global `document`, so code that is added here can't
 * reach the page by it.
 */
const document = kindsOf('Document');
const user = kindsOf('User');

/**
 * Every change that the core reports, with the message that it carries (null for none). A kind is known by
 * its name alone; only the four named `Unknown` have their source in front.
 */
export const notificationKinds = {
  FolderUnknown: folder(FolderNotification.Unknown, null),
  DidCreateWorkspace: folder(FolderNotification.DidCreateWorkspace, null),
  DidUpdateWorkspace: folder(FolderNotification.DidUpdateWorkspace, WorkspacePBSchema),
  DidUpdateWorkspaceViews: folder(FolderNotification.DidUpdateWorkspaceViews, RepeatedViewPBSchema),
  DidUpdateWorkspaceSetting: folder(FolderNotification.DidUpdateWorkspaceSetting, null),
  DidUpdateView: folder(FolderNotification.DidUpdateView, ViewPBSchema),
  DidUpdateChildViews: folder(FolderNotification.DidUpdateChildViews, ChildViewUpdatePBSchema),
  DidDeleteView: folder(FolderNotification.DidDeleteView, ViewPBSchema),
  DidRestoreView: folder(FolderNotification.DidRestoreView, ViewPBSchema),
  DidMoveViewToTrash: folder(FolderNotification.DidMoveViewToTrash, DeletedViewPBSchema),
  DidUpdateTrash: folder(FolderNotification.DidUpdateTrash, RepeatedTrashPBSchema),
  DidUpdateFolderSnapshotState: folder(FolderNotification.DidUpdateFolderSnapshotState, null),
  DidUpdateFolderSyncUpdate: folder(FolderNotification.DidUpdateFolderSyncUpdate, null),
  DidFavoriteView: folder(FolderNotification.DidFavoriteView, RepeatedViewPBSchema),
  DidUnfavoriteView: folder(FolderNotification.DidUnfavoriteView, RepeatedViewPBSchema),
  DidUpdateRecentViews: folder(FolderNotification.DidUpdateRecentViews, RepeatedViewIdPBSchema),

  DatabaseUnknown: database(DatabaseNotification.Unknown, null),
  DidFetchRow: database(DatabaseNotification.DidFetchRow, null),
  DidUpdateViewRows: database(DatabaseNotification.DidUpdateViewRows, RowsChangePBSchema),
  DidUpdateViewRowsVisibility: database(
    DatabaseNotification.DidUpdateViewRowsVisibility,
    RowsVisibilityChangePBSchema,
  ),
  DidUpdateFields: database(DatabaseNotification.DidUpdateFields, DatabaseFieldChangesetPBSchema),
  DidUpdateCell: database(DatabaseNotification.DidUpdateCell, null),
  DidUpdateField: database(DatabaseNotification.DidUpdateField, FieldPBSchema),
  DidUpdateNumOfGroups: database(DatabaseNotification.DidUpdateNumOfGroups, GroupChangesPBSchema),
  DidUpdateGroupRow: database(DatabaseNotification.DidUpdateGroupRow, GroupRowsNotificationPBSchema),
  DidGroupByField: database(DatabaseNotification.DidGroupByField, GroupChangesPBSchema),
  DidUpdateFilter: database(DatabaseNotification.DidUpdateFilter, FilterChangesetNotificationPBSchema),
  DidUpdateSort: database(DatabaseNotification.DidUpdateSort, SortChangesetNotificationPBSchema),
  DidReorderRows: database(DatabaseNotification.DidReorderRows, ReorderAllRowsPBSchema),
  DidReorderSingleRow: database(DatabaseNotification.DidReorderSingleRow, ReorderSingleRowPBSchema),
  DidUpdateRowMeta: database(DatabaseNotification.DidUpdateRowMeta, RowMetaPBSchema),
  DidUpdateSettings: database(DatabaseNotification.DidUpdateSettings, DatabaseViewSettingPBSchema),
  DidUpdateLayoutSettings: database(
    DatabaseNotification.DidUpdateLayoutSettings,
    DatabaseLayoutSettingPBSchema,
  ),
  DidUpdateDatabaseLayout: database(DatabaseNotification.DidUpdateDatabaseLayout, null),
  DidDeleteDatabaseView: database(DatabaseNotification.DidDeleteDatabaseView, null),
  DidMoveDatabaseViewToTrash: database(DatabaseNotification.DidMoveDatabaseViewToTrash, null),
  DidUpdateDatabaseSyncUpdate: database(DatabaseNotification.DidUpdateDatabaseSyncUpdate, null),
  DidUpdateDatabaseSnapshotState: database(DatabaseNotification.DidUpdateDatabaseSnapshotState, null),
  DidUpdateFieldSettings: database(DatabaseNotification.DidUpdateFieldSettings, FieldSettingsPBSchema),
  DidUpdateCalculation: database(DatabaseNotification.DidUpdateCalculation, null),

  DocumentUnknown: document(DocumentNotification.Unknown, null),
  DidReceiveUpdate: document(DocumentNotification.DidReceiveUpdate, DocEventPBSchema),
  DidUpdateDocumentSnapshotState: document(DocumentNotification.DidUpdateDocumentSnapshotState, null),
  DidUpdateDocumentSyncState: document(
    DocumentNotification.DidUpdateDocumentSyncState,
    DocumentSyncStatePBSchema,
  ),

  UserUnknown: user(UserNotification.Unknown, null),
  UserAuthStateChanged: user(UserNotification.UserAuthStateChanged, AuthStateChangedPBSchema),
  DidUpdateUserProfile: user(UserNotification.DidUpdateUserProfile, UserProfilePBSchema),
  DidUpdateUserWorkspaces: user(UserNotification.DidUpdateUserWorkspaces, null),
  DidUpdateCloudConfig: user(UserNotification.DidUpdateCloudConfig, CloudSettingPBSchema),
};

/**
 * Follows the table by itself: a new entry there is a new kind here. For this the table must stay
 * without a broad annotation such as `Record<string, …>`, which would turn the names into any
 * string and lose the schema of each entry. `NotificationOf` takes such a name back to its schema:
 * 'DidUpdateView' leads to the message of `ViewPBSchema`, while 'DidFetchRow' has `null` as its
 * payload and so gives its listener `undefined`.
 */
export type NotificationKind = keyof typeof notificationKinds;

/** What a listener of the kind is given. */
export type NotificationOf<K extends NotificationKind> =
  (typeof notificationKinds)[K]['payload'] extends infer D
    ? D extends DescMessage
      ? MessageShape<D>
      : undefined
    : never;
