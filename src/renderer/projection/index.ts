/*
 * Starts the projection page on the bridge, with its two snapshot functions replaced by ones that
 * wait for translations.
 */
import { inLoadedLanguages } from "../languages";
import { reportPageErrors } from "../report-page-errors";
import { startProjectionPage } from "./projection-page";

reportPageErrors();
const bridge = globalThis.lanternquillProjection;
if (!bridge) throw new Error("Projection bridge is unavailable.");
startProjectionPage({ ...bridge, ...inLoadedLanguages(bridge) });
