// Resets the process before each test file, because it may have run other files.
import { vi } from "vitest";

vi.unstubAllGlobals();
vi.unstubAllEnvs();
vi.resetModules();
