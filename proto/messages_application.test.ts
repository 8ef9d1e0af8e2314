/*
 * Holds the wire format of the envelope, page, document, settings and user messages to fixed
 * bytes. Each sample sets a message's bytes in hex beside the value they mean; expectBothWays
 * decodes them, compares, and encodes the result, which must give the same bytes again. Spaces in
 * the hex only set parts apart for the reader and are removed first. A changed field number, type
 * or presence rule in the schemas shows up here as a failure.
 */
import { test } from 'vitest';
import { expectBothWays, sample } from './byte_sample.ts';
import { UpdateCloudConfigPBSchema } from './generated/cloud_pb.ts';
import { BlockActionPayloadPBSchema, DocumentDataPBSchema } from './generated/document_pb.ts';
import {
  ErrorCode,
  FFIRequestSchema,
  FFIResponseSchema,
  FFIStatusCode,
  NuvexErrorSchema,
} from './generated/envelope_pb.ts';
import { UpdateViewPayloadPBSchema, ViewLayoutPB, ViewPBSchema } from './generated/folder_pb.ts';
import { SubscribeObjectSchema } from './generated/notification_pb.ts';
import { AppearanceSettingsPBSchema, TextDirectionPB, ThemeModePB } from './generated/settings_pb.ts';
import { SignInPayloadPBSchema, SignUpPayloadPBSchema, UserProfilePBSchema } from './generated/user_pb.ts';

/**
 * An empty payload isn't the same everywhere: a request writes it as 1200, apart from having none,
 * while a successful response with it takes no bytes at all.
 */
const none = new Uint8Array();

// A tag is the field number times 8 plus the wire type. So 12 is field 2 with a length: the
// password when signing in, but the name when signing up. In 2800, field 5 is written although its
// layout is the default 0, which keeps "set to Document" apart from "not changed". The id 2^32
// takes five bytes of 7 bits each, 8080808010, the last adding 16 times 2^28.
test.each([
  sample('an event without payload', FFIRequestSchema, '0a0141', { event: 'A' }),
  sample('an event with a payload of defaults', FFIRequestSchema, '0a0141 1200', {
    event: 'A',
    payload: none,
  }),
  sample('an empty answer is a success', FFIResponseSchema, '', { code: FFIStatusCode.Ok, payload: none }),
  sample('a failure', FFIResponseSchema, '0a020803 1001', {
    payload: Uint8Array.of(8, 3),
    code: FFIStatusCode.Err,
  }),
  sample('an error behind all gaps', NuvexErrorSchema, '085a 120161', {
    code: ErrorCode.CloudRequestPayloadTooLarge,
    msg: 'a',
  }),
  sample('a notification without payload', SubscribeObjectSchema, '0a0146 100a 1a0176', {
    source: 'F',
    ty: 10,
    id: 'v',
  }),
  sample('a notification with an empty error', SubscribeObjectSchema, '100a 1a0176 2a00', {
    ty: 10,
    id: 'v',
    error: none,
  }),
  sample('a page with a page', ViewPBSchema, '0a0161 2080b0d5bb06 2a050a01623003 4001', {
    id: 'a',
    createTime: 1735743488n,
    childViews: [{ id: 'b', layout: ViewLayoutPB.Calendar }],
    isFavorite: true,
  }),
  sample('a new layout that is the default', UpdateViewPayloadPBSchema, '0a0176 2800', {
    viewId: 'v',
    layout: ViewLayoutPB.Document,
  }),
  sample('an unlisted layout', ViewPBSchema, '302a', { layout: 42 as ViewLayoutPB }),
  sample(
    'blocks, children and texts',
    DocumentDataPBSchema,
    '0a0170120b0a017012060a01702a01631a160a0b0a016312060a01620a016112070a017412025b5d',
    {
      pageId: 'p',
      blocks: { p: { id: 'p', childrenId: 'c' } },
      meta: { childrenMap: { c: { children: ['b', 'a'] } }, textMap: { t: '[]' } },
    },
  ),
  sample('a block that comes first', BlockActionPayloadPBSchema, '1200 1a0170', {
    prevId: '',
    parentId: 'p',
  }),
  sample('the password before the name', SignInPayloadPBSchema, '120170 1a016e', {
    password: 'p',
    name: 'n',
  }),
  sample('the name before the password', SignUpPayloadPBSchema, '12016e 1a0170', {
    password: 'p',
    name: 'n',
  }),
  sample('a user id above 2^32', UserProfilePBSchema, '088080808010 5a016b', {
    id: 2n ** 32n,
    stabilityAiKey: 'k',
  }),
  sample('switching off', UpdateCloudConfigPBSchema, '0800', { enableSync: false }),
  sample('appearance', AppearanceSettingsPBSchema, '1002 3a060a016b120176 49000000000000f83f 5803', {
    themeMode: ThemeModePB.System,
    settingKeyValue: { k: 'v' },
    menuOffset: 1.5,
    textDirection: TextDirectionPB.FALLBACK,
  }),
])('$what: $schema.typeName', expectBothWays);
