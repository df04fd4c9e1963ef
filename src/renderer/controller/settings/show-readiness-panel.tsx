import { colon } from "@lanternquill/texts/colon";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { ShowReadiness } from "../../../common/contract/show-readiness";
import { type DodazezevCopy, dodazezevCopy } from "../../../common/texts/dodazezev-copy";

type Check = keyof ShowReadiness["checks"];

/** Labels of the checks, in the order in which they are shown. */
const LABELS = {
  packageValidated: "packageValidated",
  encryptedCacheReady: "encryptedCacheReady",
  selectedLanguagesMaterialized: "languagesMaterialized",
  allOutputsMapped: "outputsMapped",
  outputsHealthy: "outputsHealthy",
  viewportFitPassed: "viewportFitPassed",
  recoveryLedgerWritable: "recoveryLedgerWritable",
  sleepProtectionActive: "sleepProtectionReady",
  testCardPassed: "testCardPassed",
  testCuePassed: "testCuePassed",
  blackoutRoundTripPassed: "blackoutRoundTripPassed",
} as const satisfies Record<Check, keyof DodazezevCopy>;

const CHECKS = Object.keys(LABELS) as readonly Check[];

const HEADINGS = {
  ready: "readinessReady",
  warning: "readinessWarning",
  blocked: "readinessBlocked",
} as const satisfies Record<ShowReadiness["status"], keyof DodazezevCopy>;

/** The checklist before a show. */
export function ShowReadinessPanel({ snapshot }: { readonly snapshot: DodazezevSnapshot }) {
  const { locale, appVersion, appBuildLabel, showReadiness } = snapshot;
  const { status, checks } = showReadiness;
  const copy = dodazezevCopy(locale);
  return (
    <section className="show-readiness" data-status={status} aria-live="polite">
      <p className="eyebrow">{copy.showReadiness}</p>
      <h2>{copy[HEADINGS[status]]}</h2>
      {/* Announced as a whole, eleven checks would delay everything else. */}
      <ul aria-live="off">
        {CHECKS.map((check) => (
          <li key={check} className="show-readiness__check" data-passed={checks[check]}>
            <span className="show-readiness__mark">{checks[check] ? "✓" : "○"}</span>
            {copy[LABELS[check]]}
          </li>
        ))}
      </ul>
      <p className="muted">{`${copy.version}${colon(locale)} ${appVersion} · ${appBuildLabel}`}</p>
    </section>
  );
}
