import * as z from "zod";
import { isSecretNamespace, MAKER_PREFIX } from "./maker-namespace";

const NOT_AN_ORIGIN = "Cloud origins must be exact HTTPS origins.";

const ExactOriginSchema = z
  .string()
  .refine(isExactOrigin, NOT_AN_ORIGIN)
  .transform((text) => new URL(text).origin);

const OptionalOriginSchema = z
  .string()
  .refine((text) => text === "" || isExactOrigin(text), NOT_AN_ORIGIN)
  .transform((text) => text && new URL(text).origin);

/** Format of application ids and keychain namespaces. Both begin with the maker's reversed domain. */
const NamespaceSchema = z.string().refine(isSecretNamespace);

const BuildChannelSchema = z.enum(["development", "staging", "production", "production-canary"]);

export const BuildProfileSchema = z.strictObject({
  channel: BuildChannelSchema,
  productName: z.string().min(1).max(128),
  bundleId: NamespaceSchema,
  /** Name of the program's folder in the system's folder for application data. */
  userDataDirectoryName: z.string().min(1).max(128),
  keychainNamespace: NamespaceSchema,
  webBaseUrl: OptionalOriginSchema,
  apiBaseUrl: OptionalOriginSchema,
  firebaseProjectId: z.string().max(63),
  controlChannelOrigins: z.array(ExactOriginSchema).max(8).readonly(),
  updaterEnabled: z.boolean(),
  distribution: z.enum(["internal", "direct", "mas"]).default("internal"),
});

export type BuildChannel = z.infer<typeof BuildChannelSchema>;
export type BuildProfile = Readonly<z.infer<typeof BuildProfileSchema>>;

const DEVELOPMENT_PROFILE: BuildProfile = {
  channel: "development",
  productName: "Orrivane Cue Vezevod Dev",
  bundleId: `${MAKER_PREFIX}riduvedir-edovariru.dev`,
  userDataDirectoryName: "Lanternquill Projector Dodazezev Dev",
  keychainNamespace: `${MAKER_PREFIX}riduvedir-edovariru.dev`,
  webBaseUrl: "",
  apiBaseUrl: "",
  firebaseProjectId: "",
  controlChannelOrigins: [],
  updaterEnabled: false,
  distribution: "internal",
};

/** Defined by the build. */
declare const __LNQ_DODAZEZEV_BUILD_PROFILE__: unknown;

/** The profile of this build. Throws if it is invalid, so that such a build doesn't start. */
export const BUILT_IN_DODAZEZEV_BUILD_PROFILE: BuildProfile = Object.freeze(
  BuildProfileSchema.parse(
    typeof __LNQ_DODAZEZEV_BUILD_PROFILE__ === "undefined"
      ? DEVELOPMENT_PROFILE
      : __LNQ_DODAZEZEV_BUILD_PROFILE__,
  ),
);

const SAFE_STORAGE_NAMES: Readonly<Record<BuildChannel, string>> = {
  development: "Orrivane Cue for Mac Dev",
  staging: "Orrivane Cue for Mac Staging",
  production: "Orrivane Cue for Mac",
  "production-canary": "Orrivane Cue for Mac Internal Canary",
};

/** The name under which macOS stores the encryption key of a build channel. */
export function macSafeStorageApplicationName(channel: BuildChannel): string {
  return SAFE_STORAGE_NAMES[channel];
}

/** Whether a text is an HTTPS origin without a port, user name or path. */
export function isExactOrigin(text: string): boolean {
  if (!URL.canParse(text)) return false;
  // Comparing the whole URL also excludes an empty query.
  const { href, hostname } = new URL(text);
  return href === `https://${hostname}/`;
}
