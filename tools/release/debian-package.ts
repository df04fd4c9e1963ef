import { execFileSync } from "node:child_process";
import { cpSync, mkdirSync, readFileSync, renameSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import path from "node:path";
import { description, name, productName, version } from "../../package.json";
import { BUILD_IDENTITY_FILE, BuildIdentitySchema } from "../../src/main/program/build-label";
import { systemPackages } from "../system-packages";

/** From the root of the system's files. */
const PROGRAM_FOLDER = `usr/lib/${name}`;

const desktopEntry = `[Desktop Entry]
Type=Application
Name=${productName}
Comment=${description}
Exec=${name}
Icon=${name}
Categories=AudioVideo;Video;
StartupWMClass=${name}
`;

/** A page that opens in mid-show would come from another version than the program that opened it. */
const refuseWhileRunning = `#!/bin/sh
set -e
for program in /proc/[0-9]*/exe; do
  if [ "$(readlink "$program")" = /${PROGRAM_FOLDER}/node ]; then
    echo "${productName} is running. Quit it first, then try again." >&2
    exit 1
  fi
done
`;

/** Makes the packaged program into one file that a theatre's technician installs. Gives the file. */
export function buildDebianPackage(programFolder: string, deploymentFile = "deployment.json"): string {
  const root = `${programFolder}.debian`;
  rmSync(root, { recursive: true, force: true });
  layOutFiles(root, programFolder);
  const architecture = run("dpkg", ["--print-architecture"]);
  const fullVersion = `${version}-${internalBuildOf(programFolder)}`;
  const { packageMaintainer } = JSON.parse(readFileSync(deploymentFile, "utf8"));
  const programs = systemPackages.forTheProgram.map((entry) =>
    entry.alternative ? `${entry.name} | ${entry.alternative}` : entry.name,
  );
  const dependencies = [...librariesOf(root), ...programs];
  writeInto(root, {
    "DEBIAN/control": `Package: ${name}
Version: ${fullVersion}
Architecture: ${architecture}
Maintainer: ${packageMaintainer}
Section: video
Priority: optional
Installed-Size: ${run("du", ["-ks", root]).split("\t")[0]}
Depends: ${dependencies.join(", ")}
Description: ${description.replace(/\.$/, "")}
 An operator steps through the cues, and up to three projectors show each caption to the audience. It needs no
 network, and after a crash in mid-show it comes back at the same cue.
`,
    "DEBIAN/prerm": refuseWhileRunning,
  });
  // Whatever the builder's own files look like: everyone on the computer starts the program.
  run("chmod", ["-R", "u=rwX,go=rX", root]);
  run("chmod", ["755", `${root}/DEBIAN/prerm`]);
  const file = path.join(path.dirname(programFolder), `${name}_${fullVersion}_${architecture}.deb`);
  run("dpkg-deb", ["--root-owner-group", "-Zxz", "-z1", "--build", root, file]);
  rmSync(root, { recursive: true });
  return file;
}

function layOutFiles(root: string, programFolder: string): void {
  const installed = path.join(root, PROGRAM_FOLDER);
  cpSync(programFolder, installed, { recursive: true });
  writeInto(root, {
    [`usr/share/applications/${name}.desktop`]: desktopEntry,
    [`usr/share/icons/hicolor/scalable/apps/${name}.svg`]: readFileSync("tools/release/icon.svg", "utf8"),
  });
  // Debian keeps the licences of all programs in one place.
  mkdirSync(`${root}/usr/share/doc/${name}`, { recursive: true });
  renameSync(`${installed}/licences.txt`, `${root}/usr/share/doc/${name}/copyright`);
  mkdirSync(`${root}/usr/bin`);
  symlinkSync(`../lib/${name}/${name}`, `${root}/usr/bin/${name}`);
}

/** The packages, with their versions, that bring the libraries of what was compiled. */
function librariesOf(root: string): readonly string[] {
  const folder = path.resolve(root, PROGRAM_FOLDER);
  const compiled = run("find", [folder, "-type", "f", "(", "-name", "node", "-o", "-name", "*.node", ")"]);
  // The tool wants to stand in a folder with sources.
  const sources = `${root}.sources`;
  writeInto(sources, { "debian/control": `Source: ${name}\n\nPackage: ${name}\nArchitecture: any\n` });
  try {
    const files = compiled.split("\n").map((file) => `-e${file}`);
    const [, list = ""] = run("dpkg-shlibdeps", ["-O", ...files], sources).split("shlibs:Depends=");
    return list.split(", ");
  } finally {
    rmSync(sources, { recursive: true });
  }
}

function internalBuildOf(programFolder: string): number {
  const identity = JSON.parse(readFileSync(path.join(programFolder, BUILD_IDENTITY_FILE), "utf8"));
  return BuildIdentitySchema.parse(identity).internalBuild;
}

function writeInto(root: string, texts: Readonly<Record<string, string>>): void {
  for (const [file, text] of Object.entries(texts)) {
    mkdirSync(path.dirname(path.join(root, file)), { recursive: true });
    writeFileSync(path.join(root, file), text);
  }
}

function run(command: string, parameters: readonly string[], folder?: string): string {
  return execFileSync(command, parameters, { cwd: folder, encoding: "utf8", stdio: "pipe" }).trim();
}
