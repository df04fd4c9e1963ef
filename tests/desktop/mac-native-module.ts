/** Replaces the program's native module for macOS. Reports that no other edition is running. */
export { openAppStoreValue as decryptAppStoreStorage } from "../builders/app-store-edition";
export const otherProductionInstanceRunning = () => false;
