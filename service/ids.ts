import { bytesToHex, randomBytes } from "@noble/hashes/utils.js";

/** 32 hex digits, as all ids of the service; nobody can guess one, so tokens are made so too. */
export const newId = () => bytesToHex(randomBytes(16));
