/*
 * Obtains the lease that lets this station control the phones of a show. The admission is first
 * checked locally, then sent with the account's token and the show's password, and the reply must
 * match the attempt, the revision and the protocol before its targets are accepted. If an older
 * service rejects the newer fields, the request may be repeated once without them. Refusals are
 * sorted into kinds that tell a wrong password from an account problem or an outdated program.
 */
import {
  offerControlProtocol,
  SUBTITLE_APPROVAL_CAPABILITY,
} from "@lanternquill/runtime-client/control/control-protocol";
import * as z from "zod";
import { dodazezevSessionHeaders } from "../../cloud/client/session-token";
import {
  ConnectedControlClientError,
  type ControlFailureKind,
} from "../protocol/connected-control-client-error";
import { type ControlConnection, postJson, type RefusalExplainer } from "../protocol/control-request";
import { type ConnectedControlLease, LeaseResponseSchema, readServiceTime } from "../protocol/lease-records";
import { normalizeConnectedControlTarget } from "./control-target";
import { assertProtocolBinding } from "./protocol-binding";

/**
 * Contains the account's token and the password, so it must not be logged as a whole.
 */
export interface LeaseAdmission {
  readonly jobId: string;
  readonly packageId: string;
  /**
   * 64 lower-case hexadecimal digits. The reply must name the same revision.
   */
  readonly sourceRevisionId: string;
  readonly deviceId: string;
  readonly idToken: string;
  /** The show's password as it was typed, untrimmed. */
  readonly password: string;
  /** Identifies this attempt. Required together with `replaceExisting`. */
  readonly admissionId?: string | undefined;
  /** May take the phones from another operator. */
  readonly replaceExisting?: boolean | undefined;
  /**
   * Allows the request to an older service, which doesn't know the two fields above and always replaces the other
   * operator.
   */
  readonly allowLegacyAdmission?: boolean | undefined;
  /**
   * Covers the repeated request to an older service as well.
   */
  readonly signal?: AbortSignal | undefined;
}

export interface AdmissionConnection extends ControlConnection {
  readonly apiBaseUrl: string;
  readonly allowedControlOrigins?: readonly string[] | undefined;
}

/**
 * Shared by all errors raised in this module.
 */
const stage = "lease_admission";

/** Requests a lease on the phones of a show. */
export async function acquireLease(
  connection: AdmissionConnection,
  admission: LeaseAdmission,
): Promise<ConnectedControlLease> {
  // Runs before any request, so a malformed admission never leaves the computer.
  const wrongFields = wrongFieldsOf(admission);
  if (wrongFields.length > 0) {
    throw refusedHere(`DOZ lease request shape rejected fields=${wrongFields.join(",")}`, "invalid_response");
  }
  try {
    // The `await` is needed: without it a rejection would pass by the `catch` below.
    return await askForLease(connection, admission);
  } catch (error) {
    const isOldService =
      error instanceof ConnectedControlClientError && error.kind === "admission_contract_unsupported";
    // Three conditions must hold. Without `replaceExisting` the repeat would take the phones from
    // an operator whom the caller wanted to spare.
    if (!isOldService || !admission.allowLegacyAdmission || !admission.replaceExisting) throw error;
    // Both fields are cleared together, which also switches off the comparison of the admission
    // ID. A failure of this second request goes straight to the caller.
    return askForLease(connection, { ...admission, admissionId: undefined, replaceExisting: undefined });
  }
}

async function askForLease(
  connection: AdmissionConnection,
  admission: LeaseAdmission,
): Promise<ConnectedControlLease> {
  const { jobId, packageId, sourceRevisionId, deviceId, password, admissionId, replaceExisting } = admission;
  const { apiBaseUrl } = connection;
  // `jobId` becomes part of the path; it has passed the GUID check, so it can't contain a slash or
  // a query.
  const url = new URL(`/api/shows/${jobId}/riduvedir-edovariru/operator-lease`, apiBaseUrl);
  // Changes `url` in place, so it must come before the request.
  offerControlProtocol(url, [SUBTITLE_APPROVAL_CAPABILITY]);
  const { body, headers } = await postJson(connection, url, {
    stage,
    headers: dodazezevSessionHeaders(admission.idToken),
    body: { packageId, sourceRevisionId, deviceId, password, admissionId, replaceExisting },
    signal: admission.signal,
    explainRefusal,
  });
  const { success, data } = LeaseResponseSchema.safeParse(body);
  if (!success) throw refusedHere("DOZ lease response schema rejected");
  // After the fallback no ID was sent, so there is none to compare. Otherwise a reply to another
  // attempt is refused.
  const isThisAdmission = admissionId === undefined || data.admissionId === admissionId;
  if (!isThisAdmission || data.sourceRevisionId !== sourceRevisionId) {
    throw refusedHere("DOZ lease revision rejected");
  }
  // There is no earlier lease to compare with, so the record is only checked against the reply's
  // headers.
  assertProtocolBinding(headers, data.lease, { stage });
  try {
    // A single unacceptable target refuses the whole lease.
    const targets = data.targets.map((target) => normalizeConnectedControlTarget(target, connection));
    const cloudSnapshotTarget = new URL("/control-channel", apiBaseUrl).href;
    return { ...data, targets, cloudSnapshotTarget, issuedAt: readServiceTime(headers) };
  } catch (error) {
    console.warn("[dodazezev-control] DOZ lease target policy rejected");
    throw error;
  }
}

/**
 * Accepts any identifier of the GUID form, without demanding a particular UUID version.
 */
const GuidSchema = z.guid();

/** Returns only the names of the invalid fields, because their values contain secrets. */
function wrongFieldsOf(admission: LeaseAdmission): readonly string[] {
  const { admissionId, replaceExisting, password } = admission;
  // The two fields go together: both absent is right, and so is a valid ID with `replaceExisting`
  // set to true or false. An ID alone, or the flag alone, is wrong.
  const isWithoutId = admissionId === undefined && replaceExisting === undefined;
  const hasId = GuidSchema.safeParse(admissionId).success && replaceExisting !== undefined;
  // The order of the rules is the order of the names in the log. The password is trimmed only for
  // the test for blankness; it is sent as typed.
  const rules: readonly (readonly [field: string, isRight: boolean])[] = [
    ["job_id", GuidSchema.safeParse(admission.jobId).success],
    ["package_id", GuidSchema.safeParse(admission.packageId).success],
    ["source_revision", /^[a-f0-9]{64}$/.test(admission.sourceRevisionId)],
    ["device_id", /^[A-Za-z0-9._:-]{16,128}$/.test(admission.deviceId)],
    ["account_token", /^[A-Za-z0-9._-]{100,16384}$/.test(admission.idToken)],
    ["doz_password_shape", password.trim() !== "" && password.length <= 512],
    ["admission_contract", isWithoutId || hasId],
  ];
  return rules.filter(([, isRight]) => !isRight).map(([field]) => field);
}

const OLD_SERVICE_MESSAGES = [
  "property admissionId should not exist",
  "property replaceExisting should not exist",
];

/**
 * Exactly these two messages in any order. A third one would mean that something else is wrong
 * too, and leaving out the two fields wouldn't help.
 */
const OldServiceSchema = z.object({
  statusCode: z.literal(400),
  message: z
    .array(z.unknown())
    .length(OLD_SERVICE_MESSAGES.length)
    .refine((messages) => OLD_SERVICE_MESSAGES.every((message) => messages.includes(message))),
});
/**
 * Only a minimum of 2 is recognised; a 409 that asks for 3 doesn't match.
 */
const UpdateRequiredSchema = z.object({
  code: z.literal("app_update_required"),
  minimumControlProtocol: z.literal(2),
});
const RefusalSchema = z.object({ code: z.string().optional(), message: z.string().optional() });

/**
 * The type includes undefined so that a missing code can be looked up; it is simply not found.
 */
const SIGN_IN_AGAIN_CODES: ReadonlySet<string | undefined> = new Set([
  "PROJECTOR_DODAZEZEV_SESSION_REVOKED",
  "PROJECTOR_DODAZEZEV_SESSION_INVALID",
  "PROJECTOR_DODAZEZEV_SESSION_REQUIRED",
  "TOKEN_REVOKED",
  "INVALID_TOKEN",
]);

/**
 * Sorts a refusal by status and body. Null leaves a 409 without the update notice to the caller's
 * general rule, which treats it as a replaced lease.
 */
const explainRefusal: RefusalExplainer = (status, body) => {
  if (status === 400 && OldServiceSchema.safeParse(body).success) {
    return { kind: "admission_contract_unsupported" };
  }
  if (status === 409) {
    return UpdateRequiredSchema.safeParse(body).success ? { kind: "app_update_required" } : null;
  }
  // A body that isn't a matching object counts as one without code and message.
  const { code, message } = RefusalSchema.safeParse(body).data ?? {};
  // Status and text must both match: the same message with 403 ends as `invalid_response`.
  if (status === 401 && message === "Invalid DOZ credentials.") return { kind: "invalid_credential" };
  const isAboutAccount = (status === 401 || status === 403) && SIGN_IN_AGAIN_CODES.has(code);
  // All other refusals have nothing to do with the password, so the operator must not be asked for it again.
  return { kind: isAboutAccount ? "account_required" : "invalid_response" };
};

/**
 * Logs the reason and returns the error for the caller to throw. The reason is written out as it
 * is, so it may hold field names but no values.
 */
function refusedHere(reason: string, kind: ControlFailureKind = "transient"): ConnectedControlClientError {
  console.warn(`[dodazezev-control] ${reason}`);
  return new ConnectedControlClientError(kind, { stage });
}
