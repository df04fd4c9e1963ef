import {
  type ControlProtocol,
  readControlProtocolResponse,
} from "@lanternquill/runtime-client/control/control-protocol";
import {
  type ControlProtocolBinding,
  hasProtocolBinding,
} from "@lanternquill/runtime-client/control/operator-lease";
import { ConnectedControlClientError, type ControlStage } from "../connected-control-client-error";

/** Refuses a record that does not fit the protocol of its reply, or not the lease that it is about. */
export function assertProtocolBinding(
  headers: Headers,
  record: ControlProtocolBinding,
  { stage, expected = record }: { readonly stage: ControlStage; readonly expected?: ControlProtocolBinding },
): void {
  const isExpected =
    record.controlProtocol === expected.controlProtocol &&
    record.deploymentGeneration === expected.deploymentGeneration &&
    record.contentRevision === expected.contentRevision;
  if (!isExpected || !hasProtocolBinding(record, responseProtocol(headers, stage))) {
    throw new ConnectedControlClientError("invalid_response", { stage });
  }
}

function responseProtocol(headers: Headers, stage: ControlStage): ControlProtocol {
  try {
    const { controlProtocol } = readControlProtocolResponse(headers);
    // A service that can do more than the first protocol, and yet speaks it, is not to be trusted with a show.
    if (controlProtocol === 2 || !headers.get("x-control-capabilities")?.trim()) return controlProtocol;
  } catch {}
  throw new ConnectedControlClientError("invalid_response", { stage });
}
