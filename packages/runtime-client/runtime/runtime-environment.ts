/** The configuration with which a viewer's or an operator's web page is started. */
export interface RuntimeEnvironment {
  /** Server that serves this show instead of the central one. */
  readonly satelliteProfile?: { readonly primaryUrl?: string | undefined } | null | undefined;
  readonly apiBaseUrl?: string | undefined;
  readonly baseUrl?: string | undefined;
  readonly serviceRole?: string | undefined;
  readonly controlChannel?: RuntimeControlChannel | undefined;
  readonly tenantId?: string | undefined;
  readonly jobId?: string | undefined;
  readonly viewerLangs?: readonly string[] | undefined;
  readonly operator?: unknown;
}

export interface RuntimeControlChannel {
  readonly url: string;
  readonly scope: string;
  readonly role: string;
  readonly mode: string;
  readonly heartbeatMs: number;
  readonly status: string;
}

const LOCAL_API_BASE = "http://localhost:3001";
const HOW_TO_SET_IT = "Set VIEWER_API_BASE_URL/DOZ_API_BASE_URL or NEXT_PUBLIC_BASE_URL.";

/** Environment variables. Empty in a browser. */
export function processVariables(): Readonly<Record<string, string | undefined>> {
  return globalThis.process?.env ?? {};
}

export function isProductionLikeRuntimeEnv(): boolean {
  const { APP_ENV, NEXT_PUBLIC_APP_ENV, NODE_ENV, K_SERVICE } = processVariables();
  const named = normalizedVariable(APP_ENV || NEXT_PUBLIC_APP_ENV);
  return (
    named === "production" ||
    named === "prod" ||
    normalizedVariable(NODE_ENV) === "production" ||
    normalizedVariable(K_SERVICE) !== ""
  );
}

/** Whether a file may replace a deployment, which is only possible on a developer's computer. */
export function isLocalRuntimeBundleEnabled(): boolean {
  return normalizedVariable(processVariables().LOCAL_RUNTIME_BUNDLE) !== "" && !isProductionLikeRuntimeEnv();
}

/** The API that serves this show. */
export function resolveApiBase(environment: RuntimeEnvironment): string {
  const satellite = withoutSlashes(environment.satelliteProfile?.primaryUrl ?? "").replace(
    /\/control-channel$/i,
    "",
  );
  const base = withoutSlashes(satellite) || configuredApiBase(environment);
  if (!base) throw new Error(`Runtime API base URL is not configured. ${HOW_TO_SET_IT}`);
  return base;
}

/** The central API that issues leases, whichever satellite serves the show. */
export function resolveCentralApiBase(environment: RuntimeEnvironment): string {
  const base = configuredApiBase(environment);
  if (!base) throw new Error(`Central runtime API base URL is not configured. ${HOW_TO_SET_IT}`);
  return base;
}

function configuredApiBase({ apiBaseUrl, baseUrl }: RuntimeEnvironment): string {
  return withoutSlashes(apiBaseUrl || baseUrl || (isProductionLikeRuntimeEnv() ? "" : LOCAL_API_BASE));
}

function withoutSlashes(url: string): string {
  return url.replace(/\/+$/, "");
}

function normalizedVariable(variable = ""): string {
  return variable.trim().toLowerCase();
}
