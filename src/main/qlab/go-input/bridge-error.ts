/**
 * Failures of the QLab bridge carry one of these fixed codes, so that callers needn't interpret
 * the message.
 */
export type QlabBridgeErrorCode =
  | "BRIDGE_UNSUPPORTED"
  | "BRIDGE_UNAUTHORIZED"
  | "BRIDGE_BUSY"
  | "BRIDGE_UNAVAILABLE"
  | "BRIDGE_DISCONNECTED"
  | "BRIDGE_PROTOCOL_ERROR";

export class QlabBridgeError extends Error {
  override readonly name = "QlabBridgeError";

  constructor(
    readonly code: QlabBridgeErrorCode,
    message: string,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}
