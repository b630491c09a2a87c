import { bytesToHex, randomBytes } from "@noble/hashes/utils.js";

/** A random id of 32 hex digits. It can't be guessed, so it also serves as a token. */
export const newId = () => bytesToHex(randomBytes(16));
