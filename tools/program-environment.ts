/**
 * Settings of the C library for the program's main process. It returns the memory that was needed to open a show, and
 * doesn't keep it for later: 10 MB after a short show, 15 to 40 MB after one with 100,000 cues.
 */
export const PROGRAM_ENVIRONMENT = {
  MALLOC_ARENA_MAX: "2",
  MALLOC_MMAP_THRESHOLD_: "131072",
} as const;
