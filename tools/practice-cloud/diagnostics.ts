/*
 * Accepts batches of failure reports and hands them to a callback, answering 204 without a body
 * once the callback has returned.
 */
import {
  DODAZEZEV_DIAGNOSTICS_MAX_BYTES,
  DODAZEZEV_DIAGNOSTICS_PATH,
  DodazezevDiagnosticBatchSchema,
  type DodazezevDiagnosticReport,
} from "@lanternquill/projection-core/support/diagnostics-report";
import { type Endpoint, Refusal } from "./endpoint";

/** Endpoint for the failure reports of stations. */
export function diagnosticsEndpoint(
  onReports: (reports: readonly DodazezevDiagnosticReport[]) => void,
): Endpoint {
  return {
    name: "diagnostics",
    method: "POST",
    path: DODAZEZEV_DIAGNOSTICS_PATH,
    answer(request) {
      const { authorization, cookie } = request.headers;
      // An empty header counts as absent here.
      if (authorization || cookie) throw new Refusal(400, "Reports carry no credentials.");
      // Counts the raw bytes before they are parsed, so an oversized batch is refused whatever its
      // content.
      if (request.bytes.byteLength > DODAZEZEV_DIAGNOSTICS_MAX_BYTES) {
        throw new Refusal(413, "These are too many reports at once.");
      }
      onReports(request.json(DodazezevDiagnosticBatchSchema).reports);
      return { status: 204 };
    },
  };
}
