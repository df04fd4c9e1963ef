import { dodazezevLocalProfileContract } from "../../../package.json";

/** Identifies the format of the local profile that this build reads and writes. */
export const PROFILE_COMPATIBILITY_CONTRACT = dodazezevLocalProfileContract;
