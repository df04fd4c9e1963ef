/** Uploads the diagnostics log at intervals. */
export interface DiagnosticsUploader {
  stop(): void;
}

export const idleDiagnosticsUploader: DiagnosticsUploader = { stop: () => undefined };
