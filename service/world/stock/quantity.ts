import { add, splitPieces, subtract, toPieces } from "../../../src/data/goods/quantities";

/** A quantity that stays right when the number of pieces in a package is corrected. */
export interface Quantity {
  pieces: number;
  /** How many of them were counted piece by piece, and stay as many. Below 0 if they were taken out of a package. */
  loose?: number | undefined;
}

export const plus = (a: Quantity, b: Quantity): Quantity => ({
  pieces: add(a.pieces, b.pieces),
  loose: add(a.loose, b.loose),
});

export const minus = (a: Quantity, b: Quantity): Quantity => ({
  pieces: subtract(a.pieces, b.pieces),
  loose: subtract(a.loose, b.loose),
});

/** As many pieces of a quantity, and the rest of it. */
export function split(quantity: Quantity, pieces: number, pieceNum: number): [Quantity, Quantity] {
  if (pieces === quantity.pieces) return [quantity, { pieces: 0, loose: 0 }];
  const isLoose = quantity.loose === quantity.pieces;
  const part = { pieces, loose: isLoose ? pieces : splitPieces(pieces, pieceNum).pieceCount };
  return [part, minus(quantity, part)];
}

/** The pieces that a quantity has after a correction: packages keep their number. */
export function repacked({ pieces, loose }: Quantity, from: number, to: number): number {
  const { packageCount, pieceCount } = splitPieces(subtract(pieces, loose), from);
  return toPieces(packageCount, add(pieceCount, loose), to);
}

/** A member that counts pieces, as a quantity of its own for `Stock.repackAlso`. */
export const quantityIn = <Member extends string>(
  record: { [member in Member]?: number | undefined },
  member: Member,
  isLoose = false,
): Quantity => ({
  get pieces() {
    return record[member] ?? 0;
  },
  set pieces(pieces) {
    record[member] = pieces;
  },
  loose: isLoose ? record[member] : 0,
});
