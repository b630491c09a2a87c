/*
 * Runs the shared storage tests on the storage in memory.
 */
import { testFiles } from "./cases";
import { MemoryStorage } from "./storage";

testFiles(() => new MemoryStorage());
