/**
 * Gives each reason for refusing an archive as a ZIP file a fixed code, carried by an error beside
 * its readable message.
 */
export type ShowPackageArchiveErrorCode =
  | "archive_file_limit"
  | "archive_eocd_missing"
  | "archive_truncated"
  | "archive_multidisk"
  | "archive_trailing_data"
  | "archive_entry_limit"
  | "archive_central_directory"
  | "archive_zip64"
  | "archive_flags"
  | "archive_compression"
  | "archive_symlink"
  | "archive_path_encoding"
  | "archive_path_invalid"
  | "archive_duplicate"
  | "archive_entry_size"
  | "archive_compression_ratio"
  | "archive_compressed_limit"
  | "archive_uncompressed_limit"
  | "archive_entry_missing"
  | "archive_local_header"
  | "archive_inflate"
  | "archive_integrity";

/** The archive isn't a valid ZIP file, or uses features that show packages don't allow. */
export class ShowPackageArchiveError extends Error {
  /**
   * Must stay equal to the class name, because `restoreError` finds the class by this text when an
   * error arrives from another thread.
   */
  override readonly name = "ShowPackageArchiveError";

  constructor(
    readonly code: ShowPackageArchiveErrorCode,
    message: string,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}
