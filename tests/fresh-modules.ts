// Before each file of tests, when its process has run others.
import { vi } from "vitest";

vi.unstubAllGlobals();
vi.unstubAllEnvs();
vi.resetModules();
