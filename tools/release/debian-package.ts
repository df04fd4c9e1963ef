/*
 * Assembles a staging folder beside the built program and has `dpkg-deb` pack it into a .deb file.
 * The steps share that folder and depend on their order: the program is copied first, then its
 * size and library dependencies are taken from the copy, and file modes are set last, just before
 * packing. Most files are given as a map from relative path to content. Outside commands run one
 * after the other, and a failing one throws and so ends the build.
 */
import { execFileSync } from "node:child_process";
import { cpSync, mkdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import path from "node:path";
import { gzipSync } from "node:zlib";
import { description, name, productName, version } from "../../package.json";
import { BUILD_IDENTITY_FILE, BuildIdentitySchema } from "../../src/main/program/build-label";
import { systemPackages } from "../system-packages";

/** Relative to the root of the file system. */
const PROGRAM_FOLDER = `usr/lib/${name}`;

/**
 * `StartupWMClass` lets the desktop assign the program's windows to this entry, so it has to match
 * their window class.
 */
const desktopEntry = `[Desktop Entry]
Type=Application
Name=${productName}
Comment=${description}
Exec=${name}
Icon=${name}
Categories=AudioVideo;Video;
StartupWMClass=${name}
`;

/**
 * The doubled backslash leaves `\-` in the page, the usual separator between name and description
 * in a NAME section.
 */
const manualPage = `.TH ${name.toUpperCase()} 1
.SH NAME
${name} \\- ${description.replace(/\.$/, "").toLowerCase()}
.SH SYNOPSIS
.B ${name}
.SH DESCRIPTION
An operator steps through the cues, and up to three projectors show each caption to the audience.
It needs no network, and after a crash in mid-show it comes back at the same cue.
.SH FILES
.TP
.I ~/.config
The program keeps its settings, shows and log in a folder of its own. "Open Diagnostics Folder" in its Help menu leads there.
`;

/** Exceptions for Debian's package checker, each with its reason. */
const checkerOverrides = `# Node.js comes as its makers build it, with its own libraries.
${name}: embedded-library *
# The licences of others are passed on word for word.
${name}: copyright-file-contains-full-apache-2-license
`;

/** Debian requires packages to name the place of its own copies of the common licences. */
const commonLicences = `Some of these works refer to the GNU General Public License. Debian's copies of it are
/usr/share/common-licenses/GPL-2 and /usr/share/common-licenses/GPL-3.`;

/** Refuses an update while the program runs. Pages opened afterwards would come from another version. */
const refuseWhileRunning = `#!/bin/sh
set -e
for program in /proc/[0-9]*/exe; do
  if [ "$(readlink "$program")" = /${PROGRAM_FOLDER}/node ]; then
    echo "${productName} is running. Quit it first, then try again." >&2
    exit 1
  fi
done
`;

/** Creates the Debian package that a theatre installs, and returns its path. */
export function buildDebianPackage(programFolder: string, deploymentFile = "deployment.json"): string {
  const root = `${programFolder}.debian`;
  // A run that fails midway leaves this folder behind. Its old files would otherwise be packed
  // again.
  rmSync(root, { recursive: true, force: true });
  const { packageMaintainer } = JSON.parse(readFileSync(deploymentFile, "utf8"));
  // The internal build serves as the Debian revision: version 1.4.0 with build 87 gives 1.4.0-87.
  const fullVersion = `${version}-${internalBuildOf(programFolder)}`;
  // Has to come before `writeDocuments`, which reads the licences from the copied program.
  layOutFiles(root, programFolder);
  writeDocuments(root, { fullVersion, packageMaintainer });
  const architecture = run("dpkg", ["--print-architecture"]);
  // Alternatives form a single dependency that any one of them satisfies: `a` with the
  // alternatives `b` and `c` gives `a | b | c`.
  const programs = systemPackages.forTheProgram.map((entry) =>
    [entry.name, ...(entry.alternatives ?? [])].join(" | "),
  );
  const dependencies = [...librariesOf(root), ...programs];
  // `du` runs while this argument is evaluated, before the DEBIAN folder exists, so the size in
  // KiB covers only files to be installed. Its output is the number, a tab and the folder, hence
  // the split.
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
 An operator steps through the cues, and up to three projectors show each
 caption to the audience. It needs no network, and after a crash in mid-show
 it comes back at the same cue.
`,
    "DEBIAN/prerm": refuseWhileRunning,
  });
  // Independent of the builder's own file modes, because every user of the computer may start the program.
  run("chmod", ["-R", "u=rwX,go=rX", root]);
  // The capital X above grants execution only to folders and to files that are already executable.
  // The script was written as a plain file, so it needs its own call.
  run("chmod", ["755", `${root}/DEBIAN/prerm`]);
  const file = path.join(path.dirname(programFolder), `${name}_${fullVersion}_${architecture}.deb`);
  // `--root-owner-group` records root as the owner of the files, although the build may run as
  // another user.
  run("dpkg-deb", ["--root-owner-group", "-Zxz", "-z1", "--build", root, file]);
  rmSync(root, { recursive: true });
  return file;
}

function layOutFiles(root: string, programFolder: string): void {
  const installed = path.join(root, PROGRAM_FOLDER);
  // Works on a copy, so stripping Node.js and removing the licence file later leave
  // `programFolder` unchanged.
  cpSync(programFolder, installed, { recursive: true });
  // Removes the debug symbols, which make up a fifth of its size.
  run("strip", ["--strip-unneeded", `${installed}/node`]);
  writeInto(root, {
    [`usr/share/applications/${name}.desktop`]: desktopEntry,
    [`usr/share/icons/hicolor/scalable/apps/${name}.svg`]: readFileSync("tools/release/icon.svg", "utf8"),
  });
  // Needs no `recursive`, because the copy above has already created `usr`.
  mkdirSync(`${root}/usr/bin`);
  // The target is relative to `usr/bin`, so the link holds in the staging folder as well as after
  // installation. The launcher resolves it with `readlink -f` to find the program's folder.
  symlinkSync(`../lib/${name}/${name}`, `${root}/usr/bin/${name}`);
}

/** Puts the licences, the changelog and the manual page into Debian's standard folders. */
function writeDocuments(
  root: string,
  { fullVersion, packageMaintainer }: { readonly fullVersion: string; readonly packageMaintainer: string },
): void {
  const documents = `usr/share/doc/${name}`;
  const licences = path.join(root, PROGRAM_FOLDER, "licences.txt");
  // Keeps the name in front of the address. Without an address, the whole text is the holder.
  const [holder = ""] = packageMaintainer.split(" <");
  const date = run("date", ["--rfc-email"]);
  // Debian's changelog format fixes the spacing: two spaces before the asterisk, one before the
  // dashes and two before the date.
  const changelog = `${name} (${fullVersion}) stable; urgency=medium

  * ${productName} ${version}, build ${fullVersion.split("-")[1]}.

 -- ${packageMaintainer}  ${date}
`;
  writeInto(root, {
    [`${documents}/copyright`]: [
      `${productName}\nCopyright ${holder}. All rights reserved.`,
      commonLicences,
      readFileSync(licences, "utf8"),
    ].join("\n\n"),
    [`${documents}/changelog.Debian.gz`]: gzipSync(changelog, { level: 9 }),
    [`usr/share/lintian/overrides/${name}`]: checkerOverrides,
    [`usr/share/man/man1/${name}.1.gz`]: gzipSync(manualPage, { level: 9 }),
  });
  rmSync(licences);
}

/** Dependencies, with versions, on the packages of the shared libraries that the compiled files use. */
function librariesOf(root: string): readonly string[] {
  // Absolute, because `dpkg-shlibdeps` runs in another folder, where a relative path would lead
  // nowhere.
  const folder = path.resolve(root, PROGRAM_FOLDER);
  const compiled = run("find", [folder, "-type", "f", "(", "-name", "node", "-o", "-name", "*.node", ")"]);
  // dpkg-shlibdeps only runs in a source folder.
  const sources = `${root}.sources`;
  // The smallest control file that gives `dpkg-shlibdeps` a source and a binary package to work
  // with.
  writeInto(sources, { "debian/control": `Source: ${name}\n\nPackage: ${name}\nArchitecture: any\n` });
  try {
    const files = compiled.split("\n").map((file) => `-e${file}`);
    // With `-O` the result is printed instead of saved. From `shlibs:Depends=libc6 (>= 2.34),
    // libgcc-s1 (>= 3.0)`, the part after the equals sign becomes two entries.
    const [, list = ""] = run("dpkg-shlibdeps", ["-O", ...files], sources).split("shlibs:Depends=");
    return list.split(", ");
  } finally {
    // Also runs when the command fails, so the temporary folder doesn't stay behind.
    rmSync(sources, { recursive: true });
  }
}

function internalBuildOf(programFolder: string): number {
  const identity = JSON.parse(readFileSync(path.join(programFolder, BUILD_IDENTITY_FILE), "utf8"));
  return BuildIdentitySchema.parse(identity).internalBuild;
}

function writeInto(root: string, texts: Readonly<Record<string, string | Uint8Array>>): void {
  for (const [file, text] of Object.entries(texts)) {
    mkdirSync(path.dirname(path.join(root, file)), { recursive: true });
    writeFileSync(path.join(root, file), text);
  }
}

function run(command: string, parameters: readonly string[], folder?: string): string {
  // Trimming removes the final line break, which would otherwise get into the package's file name
  // and control fields.
  return execFileSync(command, parameters, { cwd: folder, encoding: "utf8", stdio: "pipe" }).trim();
}
