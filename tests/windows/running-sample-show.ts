import { mkdtemp } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { readProcessFacts } from "../../src/shell/process-facts";
import { putShowIntoCache } from "../../tools/sample-show/put-into-cache";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { developerSigningKey } from "../../tools/sample-show/signing-key";
import { RunningProgram } from "./running-program";

/** The built program with a show in its cache. Started again with the same folder, it is a restart. */
export async function startSampleShow(userDataFolder?: string, show = sampleShow()): Promise<RunningProgram> {
  const signingKey = developerSigningKey();
  const folder = userDataFolder ?? (await mkdtemp(path.join(tmpdir(), "sample-show-")));
  if (!userDataFolder) {
    await putShowIntoCache({ facts: readProcessFacts(), userDataFolder: folder, signingKey, show });
  }
  return RunningProgram.start({
    userDataFolder: folder,
    environment: { LANTERNQUILL_DODAZEZEV_DEV_SHOW_PACKAGE_TRUST: JSON.stringify(signingKey.trustSet) },
  });
}
