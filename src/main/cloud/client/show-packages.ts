/*
 * Lists an account's show packages, fetches the verifier for a show's offline password check and
 * downloads package archives. Each of these calls first checks the form of the id token, then
 * derives the session headers from its payload, and only then sends a request. A `downloadPath`
 * from the list is what the download expects, yet the download tests it again by its own pattern.
 * Nothing is kept between calls, so the caller passes the token each time.
 */
import { ARCHIVE_LIMITS_V1 } from "@lanternquill/projection-core/show-package/archive-limits";
import { positiveCounter } from "@lanternquill/runtime-client/control/operator-lease";
import type * as z from "zod";
import {
  type OfflineAdmissionVerifier,
  OfflineAdmissionVerifierSchema,
} from "../../packages/offline-admission-verifier";
import { CloudAuthClientError } from "../cloud-auth-client-error";
import type { ProgressListener } from "../exchange/bounded-buffer";
import type { Reply } from "../exchange/exchange";
import { parse } from "./checked-reply";
import { CloudPackageListSchema } from "./package-list-schema";
import { failAtStage, request, requestJson, type ServiceConnection } from "./service-connection";
import { assertIdToken, dodazezevSessionHeaders } from "./session-token";

export type CloudPackageList = z.infer<typeof CloudPackageListSchema>;

export interface DownloadedPackage {
  readonly archive: Uint8Array;
  /** Revision of the script in the archive. Null together with the generation if the service sends neither. */
  readonly contentRevision: number | null;
  readonly deploymentGeneration: number | null;
}

/**
 * Has no anchors, so that it can stand alone in one pattern and inside a path in the other. The
 * digits 1 to 8 and 8 to b are the version and variant of a UUID.
 */
const JOB_ID = "[0-9a-f]{8}-[0-9a-f]{4}-[1-8][0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}";
const JOB_ID_FORM = new RegExp(`^${JOB_ID}$`, "i");
const DOWNLOAD_PATH_FORM = new RegExp(`^/api/shows/${JOB_ID}/riduvedir-edovariru\\.lnqshow$`, "i");

/** A list of a hundred shows with long names and several languages exceeds the usual limit of a reply. */
const MAX_PACKAGE_LIST_BYTES = 1024 * 1024;

const PACKAGE_MEDIA_TYPE = "application/vnd.lanternquill.show-package+zip";

/** Lists the packages that the account may download now. */
export async function listShowPackages(
  connection: ServiceConnection,
  idToken: string,
): Promise<CloudPackageList> {
  assertIdToken(idToken);
  const stage = "package_list";
  const headers = { ...dodazezevSessionHeaders(idToken), "X-Lanternquill-Dodazezev-Contract": "2" };
  const url = new URL("/api/shows/riduvedir-edovariru/packages", connection.origins.apiBaseUrl);
  // With `forbiddenIsCredential` off, a 403 with a JSON reason becomes "invalid_response" and a
  // 400 "transient". Only a 401 still counts as a refused credential.
  const reply = await requestJson(connection, url, {
    headers,
    stage,
    forbiddenIsCredential: false,
    maxBytes: MAX_PACKAGE_LIST_BYTES,
  });
  const list = parse(CloudPackageListSchema, reply, stage);
  // Read after the reply, so that a package that expired during the request is left out.
  const now = connection.now();
  // An unfit entry is dropped without failing the list. Its path must name its own job, and a
  // `notAfter` equal to `now` has already expired.
  return {
    ...list,
    packages: list.packages.filter(
      ({ jobId, downloadPath, notAfter }) =>
        downloadPath === `/api/shows/${jobId}/riduvedir-edovariru.lnqshow` && Date.parse(notAfter) > now,
    ),
  };
}

/** Fetches the verifier that checks a show's password without a network. */
export async function fetchOfflineAdmission(
  connection: ServiceConnection,
  jobId: string,
  idToken: string,
): Promise<OfflineAdmissionVerifier> {
  assertIdToken(idToken);
  const stage = "offline_admission";
  // The id becomes part of the path, where a slash or dots could lead to another endpoint.
  if (!JOB_ID_FORM.test(jobId)) throw new CloudAuthClientError("invalid_response", { stage });
  const url = new URL(
    `/api/shows/${jobId}/riduvedir-edovariru/offline-admission`,
    connection.origins.apiBaseUrl,
  );
  const headers = dodazezevSessionHeaders(idToken);
  const reply = await requestJson(connection, url, { headers, stage, forbiddenIsCredential: false });
  return parse(OfflineAdmissionVerifierSchema, reply, stage);
}

export interface DownloadOptions {
  /** Aborts the download. */
  readonly signal?: AbortSignal;
  readonly onProgress?: ProgressListener;
}

export async function downloadShowPackage(
  connection: ServiceConnection,
  downloadPath: string,
  idToken: string,
  { signal, onProgress }: DownloadOptions = {},
): Promise<DownloadedPackage> {
  assertIdToken(idToken);
  // Checked before the path is resolved: one that begins with "//" would lead to another host.
  if (!DOWNLOAD_PATH_FORM.test(downloadPath)) throw new CloudAuthClientError("invalid_response");
  const stage = "package_download";
  // `request` already puts the stage on errors from `readPackage`. This catch does the same for
  // `dodazezevSessionHeaders`, whose error would otherwise keep the stage "unknown".
  try {
    const headers = dodazezevSessionHeaders(idToken);
    const url = new URL(downloadPath, connection.origins.apiBaseUrl);
    const options = {
      headers,
      signal,
      stage,
      forbiddenIsCredential: false,
      isLongTransfer: true,
    } as const;
    return await request(connection, url, options, (reply) => readPackage(reply, onProgress));
  } catch (error) {
    return failAtStage(error, stage);
  }
}

async function readPackage(
  { headers, readBytes }: Reply,
  onProgress?: ProgressListener,
): Promise<DownloadedPackage> {
  const mediaType = headers.get("content-type")?.split(";")[0]?.trim().toLowerCase();
  // The type and the versions are checked before the body is read, so a wrong reply fails without
  // loading the archive into memory.
  if (mediaType !== PACKAGE_MEDIA_TYPE) throw new CloudAuthClientError("invalid_response");
  const versions = readVersions(headers);
  const archive = await readBytes(ARCHIVE_LIMITS_V1.maxCompressedBytes, onProgress);
  return { archive, ...versions };
}

function readVersions(headers: Headers): Omit<DownloadedPackage, "archive"> {
  const revision = headers.get("x-lanternquill-content-revision");
  const generation = headers.get("x-lanternquill-deployment-generation");
  // If just one header is missing, its null goes on to `readVersion`, which throws and names that
  // field.
  if (revision === null && generation === null) return { contentRevision: null, deploymentGeneration: null };
  return {
    contentRevision: readVersion(revision, "contentRevision"),
    deploymentGeneration: readVersion(generation, "deploymentGeneration"),
  };
}

function readVersion(text: string | null, field: string): number {
  // `Number` alone would turn "1e3" into 1000 and " 7" into 7. The pattern takes "12" but refuses
  // these, as well as "0" and "012".
  const version = text && /^[1-9]\d*$/.test(text) ? Number(text) : null;
  if (positiveCounter(version)) return version;
  throw new CloudAuthClientError("invalid_response", { invalidFields: [field] });
}
