import {
  type ControlProtocol,
  readControlProtocolResponse,
} from "@lanternquill/runtime-client/control/control-protocol";
import {
  type ControlProtocolBinding,
  hasProtocolBinding,
} from "@lanternquill/runtime-client/control/operator-lease";
import { ConnectedControlClientError, type ControlStage } from "../protocol/connected-control-client-error";

/** Throws if a record doesn't match the protocol of its reply or the expected lease. */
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
    throw new ConnectedControlClientError("transient", { stage });
  }
}

function responseProtocol(headers: Headers, stage: ControlStage): ControlProtocol {
  try {
    const { controlProtocol } = readControlProtocolResponse(headers);
    // A service that announces capabilities of protocol 2 but uses protocol 1 contradicts itself.
    if (controlProtocol === 2 || !headers.get("x-control-capabilities")?.trim()) return controlProtocol;
  } catch {
    // Unreadable headers are refused like contradictory ones.
  }
  throw new ConnectedControlClientError("transient", { stage });
}
