import { execFileSync } from "node:child_process";
import {
  chmodSync,
  cpSync,
  mkdirSync,
  readFileSync,
  renameSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from "node:fs";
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
  const { packageMaintainer } = JSON.parse(readFileSync(deploymentFile, "utf8"));
  const identity = JSON.parse(readFileSync(path.join(programFolder, BUILD_IDENTITY_FILE), "utf8"));
  const { internalBuild } = BuildIdentitySchema.parse(identity);
  const root = `${programFolder}.debian`;
  const write = (file: string, text: string) => {
    mkdirSync(path.dirname(path.join(root, file)), { recursive: true });
    writeFileSync(path.join(root, file), text);
  };
  rmSync(root, { recursive: true, force: true });
  cpSync(programFolder, path.join(root, PROGRAM_FOLDER), { recursive: true });
  write(`usr/share/applications/${name}.desktop`, desktopEntry);
  write(`usr/share/icons/hicolor/scalable/apps/${name}.svg`, readFileSync("tools/release/icon.svg", "utf8"));
  const documents = path.join(root, "usr/share/doc", name);
  mkdirSync(documents, { recursive: true });
  renameSync(path.join(root, PROGRAM_FOLDER, "licences.txt"), path.join(documents, "copyright"));
  mkdirSync(path.join(root, "usr/bin"));
  symlinkSync(`../lib/${name}/${name}`, path.join(root, "usr/bin", name));

  const architecture = run("dpkg", ["--print-architecture"]);
  const fullVersion = `${version}-${internalBuild}`;
  write(
    "DEBIAN/control",
    `Package: ${name}
Version: ${fullVersion}
Architecture: ${architecture}
Maintainer: ${packageMaintainer}
Section: video
Priority: optional
Installed-Size: ${run("du", ["-ks", root]).split("\t")[0]}
Depends: ${[...systemLibraries(root), ...systemPackages.forTheProgram.map((entry) => entry.name)].join(", ")}
Description: ${productName}
 ${description}
`,
  );
  write("DEBIAN/prerm", refuseWhileRunning);
  chmodSync(path.join(root, "DEBIAN/prerm"), 0o755);
  // Whatever the builder's own files look like: everyone on the computer starts the program.
  run("chmod", ["-R", "u=rwX,go=rX", root]);
  const file = path.join(path.dirname(programFolder), `${name}_${fullVersion}_${architecture}.deb`);
  run("dpkg-deb", ["--root-owner-group", "-Zzstd", "--build", root, file]);
  rmSync(root, { recursive: true });
  return file;
}

/** The packages, with their versions, that bring the libraries of what was compiled. */
function systemLibraries(root: string): readonly string[] {
  const folder = path.join(root, PROGRAM_FOLDER);
  const compiled = run("find", [folder, "-name", "node", "-type", "f", "-o", "-name", "*.node"]).split("\n");
  // The tool wants to stand in a folder with sources.
  const sources = `${root}.sources`;
  mkdirSync(path.join(sources, "debian"), { recursive: true });
  writeFileSync(
    path.join(sources, "debian/control"),
    `Source: ${name}\n\nPackage: ${name}\nArchitecture: any\n`,
  );
  try {
    const files = compiled.map((file) => `-e${path.resolve(file)}`);
    const [, list = ""] = run("dpkg-shlibdeps", ["-O", ...files], sources).split("shlibs:Depends=");
    return list.split(", ");
  } finally {
    rmSync(sources, { recursive: true });
  }
}

function run(command: string, parameters: readonly string[], folder?: string): string {
  return execFileSync(command, parameters, { cwd: folder, encoding: "utf8", stdio: "pipe" }).trim();
}
