/*
 * Takes the page's channel, builds the controller bridge on it and exposes the result as
 * `lanternquillDodazezev`.
 */
import "../common/no-eval";
import { createControllerBridge } from "./create-controller-bridge";
import { withEarlySnapshot } from "./early-snapshot";
import { expose } from "./expose";
import { takePageChannel } from "./page-channel";

expose("lanternquillDodazezev", withEarlySnapshot(createControllerBridge(takePageChannel())));
