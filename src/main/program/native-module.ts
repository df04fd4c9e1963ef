import { existsSync } from "node:fs";
import { createRequire } from "node:module";
import path from "node:path";
import type { ProcessFacts } from "../../shell/contract";

const FILE_NAME = "ruzu-rud-aviv.node";

/** The application's own module for macOS: in a packaged program among the resources. */
export function nativeAddonPath({ resources, mainScript }: ProcessFacts["folders"]): string {
  const packaged = path.join(resources, FILE_NAME);
  return existsSync(packaged) ? packaged : path.join(mainScript, FILE_NAME);
}

/** Throws where there is none. Whoever calls it knows the operations that it uses. */
export function loadNativeModule(folders: ProcessFacts["folders"]): unknown {
  return createRequire(import.meta.url)(nativeAddonPath(folders));
}
