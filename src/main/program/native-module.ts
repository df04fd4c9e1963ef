import { existsSync } from "node:fs";
import { createRequire } from "node:module";
import path from "node:path";
import type { ProcessFacts } from "../../shell/contract";

const FILE_NAME = "ruzu-rud-aviv.node";

/** Path of the application's native macOS module, which a packaged program has in its resources. */
export function nativeAddonPath({ resources, mainScript }: ProcessFacts["folders"]): string {
  const packaged = path.join(resources, FILE_NAME);
  return existsSync(packaged) ? packaged : path.join(mainScript, FILE_NAME);
}

/** Loads the native module. Throws if there is none. The caller has to know the type of its functions. */
export function loadNativeModule(folders: ProcessFacts["folders"]): unknown {
  return createRequire(import.meta.url)(nativeAddonPath(folders));
}
