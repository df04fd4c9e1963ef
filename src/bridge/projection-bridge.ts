import "../common/no-eval";
import { createProjectionBridge } from "./create-projection-bridge";
import { expose } from "./expose";
import { takePageChannel } from "./page-channel";

expose("lanternquillProjection", createProjectionBridge(takePageChannel()));
