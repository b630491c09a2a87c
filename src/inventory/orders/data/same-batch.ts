type BatchId = string | number | undefined | null;

/** Ids of batches come as texts or as numbers; nothing stands for no particular batch. */
export const isSameBatch = (one: BatchId, other: BatchId): boolean => String(one ?? "") === String(other ?? "");
