import "../common/no-eval";
import { createControllerBridge } from "./create-controller-bridge";
import { expose } from "./expose";
import { takePageChannel } from "./page-channel";

expose("lanternquillDodazezev", createControllerBridge(takePageChannel()));
