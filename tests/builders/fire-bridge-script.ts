import { exec } from "node:child_process";
import { promisify } from "node:util";

const run = promisify(exec);

interface QlabProcess {
  /** Path as macOS reports it, with a trailing slash. */
  readonly temporaryFolder: string;
  /** Port of the bridge, if it isn't the one in the Script cues. Lets tests run in parallel. */
  readonly port?: number;
}

/** Runs the script of a Script cue as QLab does at a GO, with its shell commands on this computer. */
export async function fireBridgeScript(
  source: string,
  { temporaryFolder, port }: QlabProcess,
): Promise<void> {
  const values = new Map<string, string>();
  for (const line of source.split("\n").slice(1, -1)) {
    const [, name, expression = line] = /^ *set (\w+) to (.*)$/.exec(line) ?? [];
    const value = await evaluate(expression);
    if (name) values.set(name, value);
  }

  async function evaluate(expression: string): Promise<string> {
    const words = expression.match(/"(?:[^"\\]|\\.)*"|[()&]|[^\s()&"]+/g) ?? [];
    const skip = (phrase: string) => {
      const isNext = words.slice(0, phrase.split(" ").length).join(" ") === phrase;
      if (isNext) words.splice(0, phrase.split(" ").length);
      return isNext;
    };
    const joined = async (): Promise<string> => {
      let text = await term();
      while (skip("&")) text += await term();
      return text;
    };
    const term = async (): Promise<string> => {
      if (skip("do shell script")) return runInShell(await joined());
      if (skip("quoted form of")) return `'${(await term()).replaceAll("'", "'\\''")}'`;
      if (skip('system attribute "TMPDIR"')) return temporaryFolder;
      if (skip("(")) {
        const inner = await joined();
        words.shift();
        return inner;
      }
      const word = words.shift() ?? "";
      return word.startsWith('"') ? JSON.parse(word) : (values.get(word) ?? "");
    };
    return joined();
  }

  async function runInShell(command: string): Promise<string> {
    // Replaces `uuidgen`, which Linux may not have.
    if (command === "/usr/bin/uuidgen") return runInShell("cat /proc/sys/kernel/random/uuid");
    const { stdout } = await run(port ? command.replace("127.0.0.1:37621", `127.0.0.1:${port}`) : command);
    return stdout.trimEnd();
  }
}
