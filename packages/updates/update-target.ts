import { updateOrigin } from "../../deployment.json";
import { UpdateContractError } from "./update-contract-error";

/** Where releases are published. */
export const UPDATE_ORIGIN = updateOrigin;

const UPDATE_ROOT = "/riduvedir-edovariru/stable";

/** Platform and architecture for which releases are built. */
export type UpdateTarget = {
  readonly platform: "darwin" | "win32";
  readonly arch: "arm64" | "x64";
  readonly key: "darwin-arm64" | "win32-x64";
  /** Path of the target's folder on the update origin. */
  readonly archiveRoot: string;
  readonly feedUrl: string;
};

export function resolveUpdateTarget(platform: string, arch: string, origin = UPDATE_ORIGIN): UpdateTarget {
  switch (`${platform}-${arch}`) {
    case "darwin-arm64":
      return updateTarget({ platform: "darwin", arch: "arm64", key: "darwin-arm64" }, origin);
    case "win32-x64":
      return updateTarget({ platform: "win32", arch: "x64", key: "win32-x64" }, origin);
    default:
      throw new UpdateContractError("update_target_unsupported");
  }
}

function updateTarget(
  computer: Pick<UpdateTarget, "platform" | "arch" | "key">,
  origin: string,
): UpdateTarget {
  const archiveRoot = `${UPDATE_ROOT}/${computer.key}`;
  return { ...computer, archiveRoot, feedUrl: `${origin}${archiveRoot}/feed.json` };
}

/** The macOS target, except on Windows. Null on Windows computers for which no releases are built. */
export const DEFAULT_UPDATE_TARGET = defaultUpdateTarget(process.platform, process.arch);

export const UPDATE_FEED_URL = DEFAULT_UPDATE_TARGET?.feedUrl ?? null;

// Returns null instead of throwing, because the program must also start where no updates exist.
function defaultUpdateTarget(platform: string, arch: string): UpdateTarget | null {
  if (platform !== "win32") return resolveUpdateTarget("darwin", "arm64");
  return arch === "x64" ? resolveUpdateTarget("win32", "x64") : null;
}
