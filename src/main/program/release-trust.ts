import * as z from "zod";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE, type BuildChannel } from "./build-profile";
import developmentTrust from "./release-trust.json";

const PEM_PUBLIC_KEY = /^-----BEGIN PUBLIC KEY-----\r?\n[\s\S]*\n-----END PUBLIC KEY-----\s*$/;

const PublicKeyPemSchema = z
  .string()
  .refine(
    (text) => text.length >= 80 && text.length <= 4096 && PEM_PUBLIC_KEY.test(text),
    "Trust entries must be canonical public-key PEM values.",
  );

/** Public keys by key id. */
export const PublicKeySetSchema = z.record(z.string().regex(/^[A-Za-z0-9._-]{1,64}$/), PublicKeyPemSchema);

export const ReleaseTrustSchema = z.strictObject({
  schemaVersion: z.literal(1),
  channel: z.enum(["development", "staging", "production"]),
  cloudIntegrationEnabled: z.boolean(),
  /** Keys that may sign show packages. */
  showPackage: PublicKeySetSchema,
  /** Keys that may sign the feed of software updates. */
  updateFeed: PublicKeySetSchema,
});

export type PublicKeySet = Readonly<z.infer<typeof PublicKeySetSchema>>;
export type ReleaseTrust = Readonly<z.infer<typeof ReleaseTrustSchema>>;

/** Validates the record. Throws if it is invalid or belongs to another build channel. */
export function parseReleaseTrust(record: unknown, buildChannel: BuildChannel): ReleaseTrust {
  const trust = ReleaseTrustSchema.parse(record);
  if (trust.channel !== (buildChannel === "production-canary" ? "production" : buildChannel)) {
    throw new Error("Compiled Orrivane Cue Vezevod channel and trust do not match.");
  }
  return trust;
}

/** Defined by the build. */
declare const __LNQ_DODAZEZEV_RELEASE_TRUST__: unknown;

const releaseTrust = parseReleaseTrust(
  typeof __LNQ_DODAZEZEV_RELEASE_TRUST__ === "undefined" ? developmentTrust : __LNQ_DODAZEZEV_RELEASE_TRUST__,
  BUILT_IN_DODAZEZEV_BUILD_PROFILE.channel,
);

export const BUILT_IN_PACKAGE_TRUST_SET = frozenKeySet(releaseTrust.showPackage);
export const BUILT_IN_UPDATE_TRUST_SET = frozenKeySet(releaseTrust.updateFeed);
export const BUILT_IN_CLOUD_INTEGRATION_ENABLED = releaseTrust.cloudIntegrationEnabled;

type TrustSources = {
  readonly isPackaged: boolean;
  /** Additional keys as JSON. Only used when a developer runs the program unpackaged. */
  readonly developmentTrustJson?: string | undefined;
};

/** Returns the keys that may sign show packages for this run. */
export function resolveShowPackageTrustSet({ isPackaged, developmentTrustJson }: TrustSources): PublicKeySet {
  if (isPackaged || !developmentTrustJson?.trim()) return BUILT_IN_PACKAGE_TRUST_SET;
  const { success, data } = PublicKeySetSchema.safeParse(parseDevelopmentTrust(developmentTrustJson));
  if (!success) throw new Error("Development show-package trust is invalid.");
  return frozenKeySet(BUILT_IN_PACKAGE_TRUST_SET, data);
}

function parseDevelopmentTrust(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch (cause) {
    throw new Error("Development show-package trust must be valid JSON.", { cause });
  }
}

/** Merges key sets, and later ones win. The result has no prototype, because "constructor" is a valid key id. */
function frozenKeySet(...sets: readonly PublicKeySet[]): PublicKeySet {
  return Object.freeze(Object.assign(Object.create(null), ...sets));
}
