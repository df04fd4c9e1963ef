/** What the program's native module offers on macOS. The other edition never runs beside a test. */
export { openAppStoreValue as decryptAppStoreStorage } from "../builders/app-store-edition";
export const otherProductionInstanceRunning = () => false;
