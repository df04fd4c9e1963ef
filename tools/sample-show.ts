import { mkdirSync, writeFileSync } from "node:fs";
import { makeShowPackage } from "./sample-show/make-show-package";
import { sampleShow } from "./sample-show/sample-show";
import { developerSigningKey } from "./sample-show/signing-key";

// Writes the sample show as a signed package, with the public key that a station needs to trust it.
const folder = "build/sample-show";
const key = developerSigningKey();
const show = sampleShow();
mkdirSync(folder, { recursive: true });
writeFileSync(`${folder}/earnest.zip`, makeShowPackage(show, key));
writeFileSync(`${folder}/trust-set.json`, JSON.stringify(key.trustSet));
console.log(`${show.title}: ${show.lines.length} cues, valid until ${show.notAfter.slice(0, 10)}.`);
console.log(`Package: ${folder}/earnest.zip`);
console.log(`To trust it: LANTERNQUILL_DODAZEZEV_DEV_SHOW_PACKAGE_TRUST="$(cat ${folder}/trust-set.json)"`);
