/** Sends what the log holds to the service, from time to time. */
export interface DiagnosticsUploader {
  stop(): void;
}

export const idleDiagnosticsUploader: DiagnosticsUploader = { stop: () => undefined };
