import { createPrivateKey } from "node:crypto";
import { KeyringDouble } from "../builders/keyring-double";
import { TheatreComputer } from "../builders/theatre-computer";

// Runs in a process that the test kills. Steps through the last show of a computer and reports each saved cue.

const [folder = "", keyId = "", privateKey = "", trustSet = "", keyringKey = ""] = process.argv.slice(2);
const signingKey = { keyId, privateKey: createPrivateKey(privateKey), trustSet: JSON.parse(trustSet) };
const computer = new TheatreComputer(folder, signingKey, new KeyringDouble(Buffer.from(keyringKey, "hex")));

const { show, act } = await computer.start();
await act({ type: "go_live", audience: "local" });
for (;;) {
  await act({ type: "next" });
  await show.recoveryWriter.flush();
  process.stdout.write(`${show.projectionState.localProjectionIndex}\n`);
}
