/*
 * Assembles the start data of a local preview from a JSON file, the runtime environment and
 * built-in defaults. `fetchDeploymentBundle` first checks that a path is set and that the
 * environment isn't production-like, then loads the file and passes the result to
 * `coerceToBundle`. An unreadable file counts as an empty one, so it leads to a working preview
 * and not to an error. A missing path, a production-like environment or a missing control channel
 * does throw.
 */
import { isJsonObject } from "@lanternquill/projection-core/validation/json-values";
import {
  isProductionLikeRuntimeEnv,
  processVariables,
  type RuntimeControlChannel,
  type RuntimeEnvironment,
} from "./runtime-environment";

interface SimulationScript {
  readonly masterLang: string;
  readonly includeLanguages?: readonly string[];
  /**
   * The items aren't checked, so code that uses a line has to narrow it first.
   */
  readonly lines: readonly unknown[];
}

type JsonRecord = Readonly<Record<string, unknown>>;

/** The start data of a viewer's or an operator's web page. */
export interface DeploymentBundle {
  readonly role: string | undefined;
  /**
   * Many fields are `unknown` because the file's value is passed on without a type check.
   */
  readonly jobId: unknown;
  readonly tenantId: unknown;
  readonly projectId: unknown;
  readonly status: unknown;
  readonly readyAt: unknown;
  readonly expiresAt: unknown;
  readonly attempts: number;
  readonly summary: unknown;
  /**
   * Besides the script, this keeps whatever further fields the file's payload has.
   */
  readonly payload: JsonRecord & { readonly script: SimulationScript; readonly flaggedLineIds: unknown };
  readonly viewerLanguages: readonly string[];
  readonly flaggedLineIds: unknown;
  readonly artifact: unknown;
  readonly cloudRun: unknown;
  readonly controlChannel: RuntimeControlChannel;
  readonly operator: unknown;
}

const PREVIEW_SCRIPT: SimulationScript = {
  masterLang: "en",
  includeLanguages: ["en", "zh-Hant"],
  lines: [
    { id: "l1", seq: "1", role: "A", translations: { en: "Hello", "zh-Hant": "你好" } },
    { id: "l2", seq: "2", role: "B", translations: { en: "How are you?", "zh-Hant": "你好嗎？" } },
    { id: "l3", seq: "3", role: "A", translations: { en: "Great!", "zh-Hant": "很好！" } },
  ],
};

/** Loads the bundle of a local preview. A real deployment is started through its own link. */
export async function fetchDeploymentBundle(environment: RuntimeEnvironment): Promise<DeploymentBundle> {
  const path = processVariables().LOCAL_RUNTIME_BUNDLE;
  if (!path) {
    throw new Error(
      "Dynamic runtime links must include tenantId, jobId, and token. Use LOCAL_RUNTIME_BUNDLE only for local preview.",
    );
  }
  // This check precedes the loading, so in such an environment the file isn't even opened.
  if (isProductionLikeRuntimeEnv()) {
    throw new Error(
      "LOCAL_RUNTIME_BUNDLE is disabled in production-like environments. Use the tokenized runtime launch flow instead.",
    );
  }
  return coerceToBundle(environment, await loadLocalBundle(path));
}

/** Returns null if the file can't be read. The preview then uses its built-in script. */
async function loadLocalBundle(path: string): Promise<unknown> {
  // Without Node's `process.versions` there is no file system to read, so the import below isn't
  // attempted.
  if (!globalThis.process?.versions) return null;
  try {
    // Imported on demand, so that loading this module doesn't itself require `node:fs`.
    const { readFile } = await import("node:fs/promises");
    // The `await` keeps a failed read inside the `try`. A missing file and malformed JSON
    // therefore both give null.
    return JSON.parse(await readFile(path, "utf8"));
  } catch {
    return null;
  }
}

function coerceToBundle(environment: RuntimeEnvironment, value: unknown): DeploymentBundle {
  const { serviceRole, tenantId, jobId, viewerLangs = [], controlChannel, operator } = environment;
  if (!controlChannel) throw new Error("A runtime needs a control channel.");
  // The null of a failed load becomes an empty object, so each field below gets its fallback.
  const source = isJsonObject(value) ? value : {};
  // The payload is accepted or rejected as a whole: one wrong field in it also discards its script
  // and its extra fields.
  const sourcePayload = isSimulationPayload(source.payload) ? source.payload : null;
  const script = sourcePayload?.script ?? PREVIEW_SCRIPT;
  const flaggedLineIds = source.flaggedLineIds ?? [];
  // The control channel comes from the environment alone, whatever the file contains. Naming the
  // fields keeps any others out of the bundle.
  const { url, scope, role, mode, heartbeatMs, status } = controlChannel;
  // The ids use `||`, so an empty string falls through to the environment and then to the local
  // default. Fields with `??` replace only null and undefined, so a `status` of "" would be kept.
  // In `payload` the file's fields are spread last and win over the top-level `flaggedLineIds`.
  return {
    role: serviceRole,
    jobId: source.jobId || jobId || "local-job",
    tenantId: source.tenantId || tenantId || "local-tenant",
    projectId: source.projectId ?? null,
    status: source.status ?? "ready",
    readyAt: source.readyAt ?? new Date().toISOString(),
    expiresAt: source.expiresAt ?? null,
    attempts: typeof source.attempts === "number" ? source.attempts : 0,
    summary: source.summary ?? null,
    payload: { script, flaggedLineIds, ...sourcePayload },
    viewerLanguages: distinctTexts([
      ...(Array.isArray(source.viewerLanguages) ? source.viewerLanguages : []),
      ...(script.includeLanguages ?? []),
      ...viewerLangs,
      script.masterLang,
    ]),
    flaggedLineIds,
    artifact: source.artifact ?? { storageKey: null, xlsxUrl: null, expiresAt: null },
    cloudRun: source.cloudRun ?? { config: null, viewerUrl: null, dozUrl: null, error: null },
    controlChannel: { url, scope, role, mode, heartbeatMs, status },
    operator: source.operator ?? operator,
  };
}

function isSimulationPayload(value: unknown): value is JsonRecord & { readonly script: SimulationScript } {
  if (!isJsonObject(value) || !isJsonObject(value.script)) return false;
  // The default covers only a missing `includeLanguages`; null fails the list check. For
  // `flaggedLineIds`, `??` lets null pass as well.
  const { masterLang, lines, includeLanguages = [] } = value.script;
  return (
    typeof masterLang === "string" &&
    Array.isArray(lines) &&
    isTextList(includeLanguages) &&
    isTextList(value.flaggedLineIds ?? [])
  );
}

function distinctTexts(values: readonly unknown[]): readonly string[] {
  // A `Set` keeps the place of the first occurrence, so earlier sources decide the order: "ja",
  // "", "ja", "de" becomes "ja", "de".
  return [...new Set(values.filter((value): value is string => typeof value === "string" && value !== ""))];
}

function isTextList(value: unknown): value is readonly string[] {
  // An empty array passes, because `every` is true when there are no items.
  return Array.isArray(value) && value.every((item) => typeof item === "string");
}
