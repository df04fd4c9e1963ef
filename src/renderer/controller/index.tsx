/*
 * Turns on error reporting, then starts the controller page with the bridge's members, those from
 * inLoadedLanguages taking precedence.
 */
import "../../common/no-eval";
import { inLoadedLanguages } from "../languages";
import { reportPageErrors } from "../report-page-errors";
import { startControllerPage } from "./controller-page";

reportPageErrors();
const bridge = globalThis.lanternquillDodazezev;
if (!bridge) throw new Error("Orrivane Cue Vezevod bridge is unavailable.");
startControllerPage({ ...bridge, ...inLoadedLanguages(bridge) });
