import { create, fromBinary, toBinary } from '@bufbuild/protobuf';
import { initNativeSdk } from '~/bridge/core_initialisation.ts';
import { type CoreEvent, coreEvents, type RequestOf } from '~/bridge/protocol/events.ts';
import type { NativeCore, PostObject } from '~/bridge/protocol/native_core.ts';
import {
  type ErrorCode,
  FFIRequestSchema,
  FFIResponseSchema,
  FFIStatusCode,
  NuvexErrorSchema,
} from '~proto/envelope_pb.ts';
import { LocalCore } from '../../../local_core/local_core.ts';
import { MemoryHost } from '../../../local_core/testing/memory_host.ts';

/** The local core in memory with the app connected to it. It can be told to refuse requests. */
export class CoreInMemory implements NativeCore {
  readonly #core = new LocalCore(new MemoryHost());
  readonly #refused = new Map<string, ErrorCode>();
  #post: PostObject = () => {};
  readonly requests: { event: string; payload: Uint8Array | undefined }[] = [];
  readonly log: string[] = [];

  static async start(): Promise<CoreInMemory> {
    const core = new CoreInMemory();
    await initNativeSdk(core, {
      root: '/',
      app_version: '1.0.0',
      custom_app_path: '/data',
      origin_app_path: '/data',
      device_id: '',
      authenticator_type: 0,
      supabase_config: { url: '', anon_key: '' },
      velquist_cloud_config: { base_url: '', ws_base_url: '', gotrue_url: '' },
      envs: {},
    });
    return core;
  }

  refuse(event: CoreEvent, code: ErrorCode): void {
    this.#refused.set(event, code);
  }

  allow(event: CoreEvent): void {
    this.#refused.delete(event);
  }

  /** What was asked with this event, oldest first. */
  requestsOf<Event extends CoreEvent>(event: Event): RequestOf<Event>[] {
    const schema = coreEvents[event].payload;
    return this.requests
      .filter((request) => request.event === event)
      .map(
        ({ payload }) => (schema && payload ? fromBinary(schema, payload) : undefined) as RequestOf<Event>,
      );
  }

  initSdk = (configuration: string) => this.#core.initSdk(configuration);
  setStreamPort = (port: number) => this.#core.setStreamPort(port);
  backendLog = (_level: number, text: string) => void this.log.push(text);
  storePostObject = (post: PostObject) => {
    this.#post = post;
    this.#core.storePostObject(post);
  };
  asyncEvent = (port: number, request: Uint8Array) => {
    const { event, payload } = fromBinary(FFIRequestSchema, request);
    this.requests.push({ event, payload });
    const code = this.#refused.get(event);
    if (code === undefined) return this.#core.asyncEvent(port, request);
    const error = toBinary(NuvexErrorSchema, create(NuvexErrorSchema, { code, msg: `No ${event}.` }));
    const response = create(FFIResponseSchema, { code: FFIStatusCode.Err, payload: error });
    this.#post(port, toBinary(FFIResponseSchema, response));
  };
}
