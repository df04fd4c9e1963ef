import { CLOUD_REQUESTS } from "./cloud-requests";
import { PHONE_REQUESTS } from "./phone-requests";
import { SETTINGS_REQUESTS } from "./settings-requests";
import { SHOW_REQUESTS } from "./show-requests";
import { UPDATE_REQUESTS } from "./update-requests";

/** All requests of the controller window but those about QLab. */
export const DODAZEZEV_IPC = Object.freeze({
  ...SHOW_REQUESTS,
  ...SETTINGS_REQUESTS,
  ...CLOUD_REQUESTS,
  ...PHONE_REQUESTS,
  ...UPDATE_REQUESTS,
});
