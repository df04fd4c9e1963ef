// Measures the program's speed and memory, and prints each figure beside its aim. `npm run bench` runs all benchmarks,
// `npm run bench -- search` only those with "search" in their name.
import { execFileSync } from "node:child_process";
import { cpus, loadavg, totalmem } from "node:os";
import type { BenchRow } from "./bench/bench-row";
import { cachedShowsBench } from "./bench/cached-shows.bench";
import { captionModelBench } from "./bench/caption-model.bench";
import { connectedShowBench } from "./bench/connected-show.bench";
import { contractParseBench } from "./bench/contract-parse.bench";
import { cueSearchBench } from "./bench/cue-search.bench";
import { liveMemoryBench } from "./bench/live-memory.bench";
import { liveShowBench } from "./bench/live-show.bench";
import { nextStepBench } from "./bench/next-step.bench";
import { outputModelsBench } from "./bench/output-models.bench";
import { packageVerifierBench } from "./bench/package-verifier.bench";
import { phonesBench } from "./bench/phones.bench";
import { recoveryWriteBench } from "./bench/recovery-write.bench";
import { settingsEditBench } from "./bench/settings-edit.bench";
import { startUpBench } from "./bench/start-up.bench";
import { installSystemPackages, systemPackages } from "./system-packages";

/**
 * The report keeps this order, as filter() does. Each name must be unique, because a child process
 * looks its benchmark up by the whole name and takes the first match.
 */
const benches = [
  liveShowBench,
  liveMemoryBench,
  phonesBench,
  settingsEditBench,
  connectedShowBench,
  startUpBench,
  cachedShowsBench,
  captionModelBench,
  outputModelsBench,
  nextStepBench,
  contractParseBench,
  cueSearchBench,
  packageVerifierBench,
  recoveryWriteBench,
];

/**
 * Marks the line of a child's output that carries its rows as JSON, so that measureAlone finds it
 * among whatever else the benchmark prints.
 */
const RESULT_MARK = "bench result: ";

const [wanted = "", alone] = process.argv.slice(2);
// A child process ends in this block, before packages are installed and the header is printed.
// process.exit also stops threads and handles that a benchmark left open, which would otherwise
// keep the parent waiting.
if (alone === "--alone") {
  const bench = benches.find(({ name }) => name === wanted);
  console.log(RESULT_MARK + JSON.stringify((await bench?.run()) ?? []));
  process.exit(0);
}

installSystemPackages([...systemPackages.forTheProgram, ...systemPackages.forTheVirtualDesktop]);

const [processor] = cpus();
const memoryGib = Math.round(totalmem() / 2 ** 30);
console.log(
  `${processor?.model.trim()}, ${cpus().length} cores, ${memoryGib} GiB, Node.js ${process.versions.node}`,
);
const [load = 0] = loadavg();
if (load > 1) console.log(`The machine is busy (load ${load.toFixed(1)}): expect slower figures.`);

/**
 * Without an argument, `wanted` is empty, which every name includes, so all benchmarks run.
 */
const chosen = benches.filter(({ name }) => name.toLowerCase().includes(wanted.toLowerCase()));
if (chosen.length === 0) console.log(`No benchmark has "${wanted}" in its name.`);
let missed = 0;
for (const { name } of chosen) {
  console.log(`\n${name}`);
  for (const row of measureAlone(name)) {
    // Null means a figure without an aim, which doesn't count as missed; hence the comparison with
    // false instead of a negation.
    if (row.met === false) missed += 1;
    const verdict = row.met === null ? " " : row.met ? "✓" : "✗";
    console.log(`  ${verdict} ${row.figure.padEnd(62)} ${row.measured.padStart(22)}   ${row.aim}`);
  }
}
console.log(missed === 0 ? "\nEvery aim is met." : `\nAims not met: ${missed}`);

/** Runs a benchmark in its own process, because the garbage of another would slow it down. */
function measureAlone(name: string): readonly BenchRow[] {
  const script = process.argv[1] ?? "";
  // The call blocks, so two benchmarks never run side by side. If the child fails, it throws and
  // ends the whole run; the child's error output goes straight to the terminal.
  const output = execFileSync(process.execPath, [script, name, "--alone"], {
    encoding: "utf8",
    maxBuffer: 64 * 2 ** 20,
    stdio: ["ignore", "pipe", "inherit"],
  });
  // JSON.stringify escapes line breaks inside strings, so the rows stay on a single line. Without
  // a marked line, the benchmark adds no rows.
  const result = output.split("\n").find((line) => line.startsWith(RESULT_MARK));
  return result ? JSON.parse(result.slice(RESULT_MARK.length)) : [];
}
