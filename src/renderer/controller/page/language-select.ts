/*
 * Fills the language list once, then sends each change of it to the bridge. After a success, the
 * handler leaves the list as the operator set it. After a failure, it puts back the locale of the
 * latest snapshot and shows an error in that language.
 */
import { DOZ_LOCALE_OPTIONS } from "@lanternquill/shared-ui/operator-console/copy/doz-locale";
import type { ControllerBridge } from "../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { resolveDodazezevUiLocale } from "../../../common/ui-locale";
import type { FailureLine } from "./failure-lines";
import { byId } from "./page-elements";

/**
 * Requests the chosen language, which arrives with the next snapshot. Until then, or if the request fails, the current
 * one stays selected.
 */
export function bindLanguageSelect(
  bridge: Pick<ControllerBridge, "setLocale">,
  latest: () => DodazezevSnapshot | null,
  failure: FailureLine,
): void {
  const select = byId("locale-select") as HTMLSelectElement;
  for (const { locale, nativeName } of DOZ_LOCALE_OPTIONS) {
    const option = document.createElement("option");
    option.value = locale;
    option.textContent = nativeName;
    select.append(option);
  }
  select.addEventListener("change", async () => {
    const chosen = resolveDodazezevUiLocale(select.value);
    // A rejected call becomes null, so that it is handled like a result that isn't ok, with the
    // code DODAZEZEV_LOCALE_SET_IPC_FAILED.
    const result = await bridge.setLocale(chosen).catch(() => null);
    if (result?.ok) return;
    // Before the first snapshot, there is no earlier locale to return to, so the choice stays.
    const shown = resolveDodazezevUiLocale(latest()?.locale ?? chosen);
    const code = `DODAZEZEV_LOCALE_SET_${result?.code ?? "ipc_failed"}`.toUpperCase();
    // Setting the value from a script fires no "change" event, so this doesn't send another
    // request.
    select.value = shown;
    failure.show(`${dodazezevCopy(shown).actionFailed} · ${code}`, code);
  });
}
