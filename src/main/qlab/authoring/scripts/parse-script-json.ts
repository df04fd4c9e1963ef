/*
 * Parses text as JSON and turns a syntax error into a `QlabAutomationError` that keeps its cause.
 */
import { QlabAutomationError } from "./automation-error";

export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch (error) {
    throw new QlabAutomationError("failed", "DODAZEZEV_QLAB_DISCOVER_RESPONSE_JSON", undefined, error);
  }
}
