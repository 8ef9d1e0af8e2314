import { create, toBinary } from '@bufbuild/protobuf';
import { RealtimePayloadPBSchema } from '~proto/cloud_pb.ts';
import { FFIRequestSchema } from '~proto/envelope_pb.ts';
import type { Host } from '../../local_core/engine/host.ts';
import { makeFeatures } from '../../local_core/features.ts';
import { LocalCore } from '../../local_core/local_core.ts';
import { makeCloud } from './cloud.ts';
import { CloudLine } from './cloud_line.ts';

/** No request of the app comes from it, so the answer goes nowhere. */
const ownPort = 0;

/** The local core, with accounts in the cloud that `../server/` stands in for. */
export class CloudCore extends LocalCore {
  readonly #line: CloudLine;

  constructor(host: Host, line = new CloudLine()) {
    super(host, { ...makeFeatures(host), ...makeCloud(host, line) });
    this.#line = line;
    line.onChange = (jsonStr) => {
      const payload = toBinary(RealtimePayloadPBSchema, create(RealtimePayloadPBSchema, { jsonStr }));
      const request = create(FFIRequestSchema, { event: 'PushRealtimeEvent', payload });
      this.asyncEvent(ownPort, toBinary(FFIRequestSchema, request));
    };
  }

  override initSdk(configuration: string): Promise<number> {
    this.#line.configure(JSON.parse(configuration));
    return super.initSdk(configuration);
  }
}
