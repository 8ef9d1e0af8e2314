/*
 * Pairs the name of each request with the protobuf schemas of what goes out and what comes back,
 * and derives the static types of both from that same table. The table is used twice:
 * `dispatch.ts` looks up a row at run time to encode the payload and decode the answer, while the
 * compiler reads the row's type to check the caller's argument and to type the result. A new
 * request therefore needs one row here and no code of its own in `send`. Nothing here keeps state
 * or talks to the core, and notifications have a table of their own.
 */
import type { DescMessage, MessageInitShape, MessageShape } from '@bufbuild/protobuf';
import {
  CalendarEventPBSchema,
  CalendarEventRequestPBSchema,
  MoveCalendarEventPBSchema,
  RepeatedCalendarEventPBSchema,
} from '~proto/calendar_pb.ts';
import {
  CellChangesetPBSchema,
  CellIdPBSchema,
  CellPBSchema,
  ChecklistCellDataChangesetPBSchema,
  CreateSelectOptionPayloadPBSchema,
  DateChangesetPBSchema,
  RepeatedSelectOptionPayloadSchema,
  SelectOptionCellChangesetPBSchema,
  SelectOptionCellDataPBSchema,
} from '~proto/cell_pb.ts';
import {
  CloudSettingPBSchema,
  NetworkStatePBSchema,
  RealtimePayloadPBSchema,
  UpdateCloudConfigPBSchema,
} from '~proto/cloud_pb.ts';
import {
  DatabaseIdPBSchema,
  DatabaseLayoutMetaPBSchema,
  DatabaseLayoutSettingPBSchema,
  DatabasePBSchema,
  DatabaseViewIdPBSchema,
  DatabaseViewSettingPBSchema,
  LayoutSettingChangesetPBSchema,
} from '~proto/database_pb.ts';
import {
  ApplyActionPayloadPBSchema,
  CloseDocumentPayloadPBSchema,
  DateQueryPBSchema,
  DateResultPBSchema,
  DocumentDataPBSchema,
  OpenDocumentPayloadPBSchema,
  PlacedTablesPBSchema,
  TextDeltaPayloadPBSchema,
  UploadedFilePBSchema,
  UploadFileParamsPBSchema,
} from '~proto/document_pb.ts';
import {
  ArrangedViewsPayloadPBSchema,
  CreateFieldPayloadPBSchema,
  DeleteFieldPayloadPBSchema,
  DuplicateFieldPayloadPBSchema,
  FieldChangesetPBSchema,
  FieldIdsPBSchema,
  FieldPBSchema,
  FieldSettingsChangesetPBSchema,
  FieldTypeResultPBSchema,
  GetFieldPayloadPBSchema,
  MoveFieldPayloadPBSchema,
  RepeatedFieldPBSchema,
  RepeatedFieldSettingsPBSchema,
  TypeOptionChangesetPBSchema,
  UpdateFieldTypePayloadPBSchema,
} from '~proto/field_pb.ts';
import {
  CreateGroupPayloadPBSchema,
  DeleteGroupPayloadPBSchema,
  MoveGroupPayloadPBSchema,
  MoveGroupRowPayloadPBSchema,
  RepeatedFilterPBSchema,
  RepeatedGroupPBSchema,
  RepeatedSortPBSchema,
  UpdateGroupPBSchema,
} from '~proto/filter_sort_group_pb.ts';
import {
  CreateOrphanViewPayloadPBSchema,
  CreateViewPayloadPBSchema,
  CreateWorkspacePayloadPBSchema,
  MoveNestedViewPayloadPBSchema,
  RepeatedTrashIdPBSchema,
  RepeatedTrashPBSchema,
  RepeatedViewIdPBSchema,
  RepeatedViewPBSchema,
  TrashIdPBSchema,
  UpdateRecentViewPayloadPBSchema,
  UpdateViewIconPayloadPBSchema,
  UpdateViewPayloadPBSchema,
  ViewIdPBSchema,
  ViewPBSchema,
  WorkspaceIdPBSchema,
  WorkspacePBSchema,
  WorkspaceSettingPBSchema,
} from '~proto/folder_pb.ts';
import {
  ReminderIdentifierPBSchema,
  ReminderPBSchema,
  RepeatedReminderPBSchema,
} from '~proto/reminder_pb.ts';
import {
  CreateRowPayloadPBSchema,
  MoveRowPayloadPBSchema,
  RowIdPBSchema,
  RowMetaPBSchema,
  UpdateRowMetaChangesetPBSchema,
} from '~proto/row_pb.ts';
import {
  AppearanceSettingsPBSchema,
  DateTimeSettingsPBSchema,
  NotificationSettingsPBSchema,
} from '~proto/settings_pb.ts';
import { SelectOptionPBSchema } from '~proto/type_option_pb.ts';
import {
  OauthProviderDataPBSchema,
  OauthProviderPBSchema,
  OauthSignInPBSchema,
  ResetWorkspacePBSchema,
  SignInPayloadPBSchema,
  SignUpPayloadPBSchema,
  UpdateUserProfilePayloadPBSchema,
  UserEncryptionConfigurationPBSchema,
  UserProfilePBSchema,
  UserSecretPBSchema,
} from '~proto/user_pb.ts';

/** What travels with an event; null where nothing does. */
interface EventMessages {
  /**
   * With a schema, `request` builds the message from what the caller passed, with unset members
   * left at their protobuf defaults, and puts its bytes into the envelope. With null it leaves the
   * envelope's payload untouched, and `send` accepts no second argument: `send('ReadFavorites')`
   * compiles, `send('GetView')` without a payload doesn't. Null has to be written out, since
   * `satisfies` rejects a row that lacks the member.
   */
  payload: DescMessage | null;
  /**
   * Applies to answers with the status `Ok` only; a refusal is decoded as `NuvexErrorSchema`
   * whatever stands here. With null, `send` succeeds with undefined and doesn't look at the bytes
   * that came. The schema must match what the core really sends: protobuf bytes don't name their
   * type, so a wrong schema may decode without an exception into a message with missing or
   * misplaced values. Zero bytes are valid for a proto3 message and give one with default values,
   * not a failure.
   */
  answer: DescMessage | null;
}

/** Every request that the core answers. The names are the core's own, the irregular ones included. */
export const coreEvents = {
  // Folder
  CreateView: { payload: CreateViewPayloadPBSchema, answer: ViewPBSchema },
  CreateOrphanView: { payload: CreateOrphanViewPayloadPBSchema, answer: ViewPBSchema },
  GetView: { payload: ViewIdPBSchema, answer: ViewPBSchema },
  UpdateView: { payload: UpdateViewPayloadPBSchema, answer: ViewPBSchema },
  DuplicateView: { payload: ViewPBSchema, answer: null },
  DeleteView: { payload: RepeatedViewIdPBSchema, answer: null },
  MoveNestedView: { payload: MoveNestedViewPayloadPBSchema, answer: null },
  UpdateViewIcon: { payload: UpdateViewIconPayloadPBSchema, answer: null },
  CloseView: { payload: ViewIdPBSchema, answer: null },
  SetLatestView: { payload: ViewIdPBSchema, answer: null },
  ToggleFavorite: { payload: RepeatedViewIdPBSchema, answer: null },
  ReadFavorites: { payload: null, answer: RepeatedViewPBSchema },
  UpdateRecentViews: { payload: UpdateRecentViewPayloadPBSchema, answer: null },
  ReadRecentViews: { payload: null, answer: RepeatedViewPBSchema },
  ReadWorkspaceViews: { payload: WorkspaceIdPBSchema, answer: RepeatedViewPBSchema },
  ReadCurrentWorkspace: { payload: null, answer: WorkspacePBSchema },
  CreateWorkspace: { payload: CreateWorkspacePayloadPBSchema, answer: WorkspacePBSchema },
  GetCurrentWorkspaceSetting: { payload: null, answer: WorkspaceSettingPBSchema },
  ListTrashItems: { payload: null, answer: RepeatedTrashPBSchema },
  RestoreTrashItem: { payload: TrashIdPBSchema, answer: null },
  PermanentlyDeleteTrashItem: { payload: RepeatedTrashIdPBSchema, answer: null },
  RecoverAllTrashItems: { payload: null, answer: null },
  PermanentlyDeleteAllTrashItem: { payload: null, answer: null },

  // Documents
  OpenDocument: { payload: OpenDocumentPayloadPBSchema, answer: DocumentDataPBSchema },
  GetDocumentData: { payload: OpenDocumentPayloadPBSchema, answer: DocumentDataPBSchema },
  CloseDocument: { payload: CloseDocumentPayloadPBSchema, answer: null },
  ApplyAction: { payload: ApplyActionPayloadPBSchema, answer: PlacedTablesPBSchema },
  CreateText: { payload: TextDeltaPayloadPBSchema, answer: null },
  ApplyTextDeltaEvent: { payload: TextDeltaPayloadPBSchema, answer: null },
  UploadFile: { payload: UploadFileParamsPBSchema, answer: UploadedFilePBSchema },
  QueryDate: { payload: DateQueryPBSchema, answer: DateResultPBSchema },

  // Databases
  GetDatabase: { payload: DatabaseViewIdPBSchema, answer: DatabasePBSchema },
  GetDatabaseId: { payload: DatabaseViewIdPBSchema, answer: DatabaseIdPBSchema },
  GetFields: { payload: GetFieldPayloadPBSchema, answer: RepeatedFieldPBSchema },
  GetPrimaryField: { payload: DatabaseViewIdPBSchema, answer: FieldPBSchema },
  GetArrangedViews: { payload: ArrangedViewsPayloadPBSchema, answer: RepeatedViewIdPBSchema },
  CreateField: { payload: CreateFieldPayloadPBSchema, answer: FieldPBSchema },
  UpdateField: { payload: FieldChangesetPBSchema, answer: null },
  UpdateFieldType: { payload: UpdateFieldTypePayloadPBSchema, answer: FieldTypeResultPBSchema },
  UpdateFieldTypeOption: { payload: TypeOptionChangesetPBSchema, answer: null },
  DeleteField: { payload: DeleteFieldPayloadPBSchema, answer: null },
  DuplicateField: { payload: DuplicateFieldPayloadPBSchema, answer: null },
  MoveField: { payload: MoveFieldPayloadPBSchema, answer: null },
  GetFieldSettings: { payload: FieldIdsPBSchema, answer: RepeatedFieldSettingsPBSchema },
  GetAllFieldSettings: { payload: DatabaseViewIdPBSchema, answer: RepeatedFieldSettingsPBSchema },
  UpdateFieldSettings: { payload: FieldSettingsChangesetPBSchema, answer: null },
  GetDatabaseSetting: { payload: DatabaseViewIdPBSchema, answer: DatabaseViewSettingPBSchema },
  GetLayoutSetting: { payload: DatabaseLayoutMetaPBSchema, answer: DatabaseLayoutSettingPBSchema },
  SetLayoutSetting: { payload: LayoutSettingChangesetPBSchema, answer: null },
  GetAllSorts: { payload: DatabaseViewIdPBSchema, answer: RepeatedSortPBSchema },
  GetAllFilters: { payload: DatabaseViewIdPBSchema, answer: RepeatedFilterPBSchema },
  GetGroups: { payload: DatabaseViewIdPBSchema, answer: RepeatedGroupPBSchema },
  CreateRow: { payload: CreateRowPayloadPBSchema, answer: RowMetaPBSchema },
  DuplicateRow: { payload: RowIdPBSchema, answer: null },
  DeleteRow: { payload: RowIdPBSchema, answer: null },
  RestoreRow: { payload: RowIdPBSchema, answer: RowMetaPBSchema },
  MoveRow: { payload: MoveRowPayloadPBSchema, answer: null },
  GetRowMeta: { payload: RowIdPBSchema, answer: RowMetaPBSchema },
  UpdateRowMeta: { payload: UpdateRowMetaChangesetPBSchema, answer: null },
  GetCell: { payload: CellIdPBSchema, answer: CellPBSchema },
  UpdateCell: { payload: CellChangesetPBSchema, answer: null },
  UpdateDateCell: { payload: DateChangesetPBSchema, answer: null },
  UpdateChecklistCell: { payload: ChecklistCellDataChangesetPBSchema, answer: null },
  UpdateSelectOptionCell: { payload: SelectOptionCellChangesetPBSchema, answer: null },
  CreateSelectOption: { payload: CreateSelectOptionPayloadPBSchema, answer: SelectOptionPBSchema },
  InsertOrUpdateSelectOption: { payload: RepeatedSelectOptionPayloadSchema, answer: null },
  DeleteSelectOption: { payload: RepeatedSelectOptionPayloadSchema, answer: null },
  GetSelectOptionCellData: { payload: CellIdPBSchema, answer: SelectOptionCellDataPBSchema },
  GetAllCalendarEvents: { payload: CalendarEventRequestPBSchema, answer: RepeatedCalendarEventPBSchema },
  GetCalendarEvent: { payload: RowIdPBSchema, answer: CalendarEventPBSchema },
  MoveCalendarEvent: { payload: MoveCalendarEventPBSchema, answer: null },
  CreateGroup: { payload: CreateGroupPayloadPBSchema, answer: null },
  UpdateGroup: { payload: UpdateGroupPBSchema, answer: null },
  MoveGroup: { payload: MoveGroupPayloadPBSchema, answer: null },
  DeleteGroup: { payload: DeleteGroupPayloadPBSchema, answer: null },
  MoveGroupRow: { payload: MoveGroupRowPayloadPBSchema, answer: null },

  // Users, cloud, settings, reminders
  SignInWithEmailPassword: { payload: SignInPayloadPBSchema, answer: UserProfilePBSchema },
  SignUp: { payload: SignUpPayloadPBSchema, answer: UserProfilePBSchema },
  OauthSignIn: { payload: OauthSignInPBSchema, answer: UserProfilePBSchema },
  GetOauthURLWithProvider: { payload: OauthProviderPBSchema, answer: OauthProviderDataPBSchema },
  SignOut: { payload: null, answer: null },
  OpenAnonUser: { payload: null, answer: null },
  GetAnonUser: { payload: null, answer: UserProfilePBSchema },
  GetUserProfile: { payload: null, answer: UserProfilePBSchema },
  UpdateUserProfile: { payload: UpdateUserProfilePayloadPBSchema, answer: null },
  CheckEncryptionSign: { payload: null, answer: UserEncryptionConfigurationPBSchema },
  SetEncryptionSecret: { payload: UserSecretPBSchema, answer: null },
  ResetWorkspace: { payload: ResetWorkspacePBSchema, answer: null },
  GetCloudConfig: { payload: null, answer: CloudSettingPBSchema },
  SetCloudConfig: { payload: UpdateCloudConfigPBSchema, answer: null },
  PushRealtimeEvent: { payload: RealtimePayloadPBSchema, answer: null },
  UpdateNetworkState: { payload: NetworkStatePBSchema, answer: null },
  GetAppearanceSetting: { payload: null, answer: AppearanceSettingsPBSchema },
  SetAppearanceSetting: { payload: AppearanceSettingsPBSchema, answer: null },
  GetDateTimeSettings: { payload: null, answer: DateTimeSettingsPBSchema },
  GetNotificationSettings: { payload: null, answer: NotificationSettingsPBSchema },
  CreateReminder: { payload: ReminderPBSchema, answer: null },
  UpdateReminder: { payload: ReminderPBSchema, answer: null },
  RemoveReminder: { payload: ReminderIdentifierPBSchema, answer: null },
  GetAllReminders: { payload: null, answer: RepeatedReminderPBSchema },
} as const satisfies Record<string, EventMessages>;

/**
 * The union of the literal names, such as 'CreateView' | 'GetView'. It stays this narrow because
 * the table is checked with `satisfies`; annotated as `Record<string, EventMessages>` instead, its
 * keys would widen to string, a misspelt event would compile, and the types below could no longer
 * tell one row from another. The key is also a run-time value: `request` writes it into the
 * envelope as the event, and failures are remembered and logged under it. Renaming a key thus
 * changes what the core receives, even when everything still compiles.
 */
export type CoreEvent = keyof typeof coreEvents;

/**
 * Turns the type of a schema into the type of the message that it decodes to, and null into
 * undefined. It mirrors by hand what `send` does at run time, `schema ? fromBinary(schema, answer)
 * : undefined`, where a cast joins the two; the compiler wouldn't notice if one of them changed
 * alone. As D stands bare before `extends`, a union is taken apart member by member: for 'GetView'
 * | 'CloseView' the answers come out as the view message or undefined, rather than collapsing to
 * undefined because one of the two is null.
 */
type Decoded<D> = D extends DescMessage ? MessageShape<D> : undefined;

/** What a sender passes: any subset of the payload's members. */
export type RequestOf<E extends CoreEvent> = (typeof coreEvents)[E]['payload'] extends infer D
  ? D extends DescMessage
    ? MessageInitShape<D>
    : undefined
  : never;

/** What the core receives: the whole payload. */
export type PayloadOf<E extends CoreEvent> = Decoded<(typeof coreEvents)[E]['payload']>;

/**
 * What a successful `send` carries: for 'GetView' the message of `ViewPBSchema`, for 'CloseView'
 * undefined. Undefined here means that the event has no answer, not that something went wrong;
 * callers tell the two apart by the `kind` of the surrounding `CoreResult`, where a failure holds
 * a `NuvexError` instead. `sendAndRead` doesn't use this type, since its result is whatever the
 * given reader makes of the raw bytes, so there the schema in the table neither decodes nor checks
 * the answer.
 */
export type AnswerOf<E extends CoreEvent> = Decoded<(typeof coreEvents)[E]['answer']>;
