/**
 * Teeth have FDI numbers: the digit of the quadrant, then the position counted from the midline. The number of a
 * deciduous tooth is that of the permanent tooth in its place plus 40.
 */
export const deciduousOffset = 40;
export const deciduousPositions = 5;
const permanentPositions = 8;

/** The quadrants as the dentist sees them: the patient's right side is on the left. */
export enum ToothQuadrant {
  TOP_LEFT = 1,
  TOP_RIGHT = 2,
  BOTTOM_RIGHT = 3,
  BOTTOM_LEFT = 4,
}

export const positionOf = (toothNo: number): number => toothNo % 10;

/** The number of the permanent tooth in the same place; undefined if the number isn't valid. */
export function placeOf(toothNo: number): number | undefined {
  const deciduous = toothNo > 50;
  const place = deciduous ? toothNo - deciduousOffset : toothNo;
  const positions = deciduous ? deciduousPositions : permanentPositions;
  const exists = Math.floor(place / 10) in ToothQuadrant && positionOf(place) >= 1 && positionOf(place) <= positions;
  return exists ? place : undefined;
}

/** All 32 places, by quadrant and from the midline. Chosen teeth are listed in this order. */
export const toothPlaces: readonly number[] = [1, 2, 3, 4].flatMap((quadrant) =>
  Array.from({ length: permanentPositions }, (_, index) => quadrant * 10 + index + 1),
);

export class KivToothUtils {
  /** The places of the listed teeth. */
  static toothNumTransToothSet(toothNos: readonly number[] = []): ReadonlySet<number> {
    return new Set(toothNos.map(placeOf).filter((place) => place !== undefined));
  }

  /** The letter that stands for the position of a deciduous tooth. */
  static numberTransChart(position: number): string {
    return "ABCDE".charAt(position - 1);
  }
}

/** A list of teeth by quadrant, and how wide it is in the dental cross. */
export class ToothNosDetailInfo {
  /** positions from the midline, each once */
  topLeft: number[] = [];
  topRight: number[] = [];
  bottomLeft: number[] = [];
  bottomRight: number[] = [];
  private toothNos: readonly number[] | undefined;

  constructor(toothNos?: readonly number[]) {
    this.originArr = toothNos;
  }

  get originArr(): readonly number[] | undefined {
    return this.toothNos;
  }

  set originArr(toothNos: readonly number[] | undefined) {
    this.toothNos = toothNos;
    const places = [...KivToothUtils.toothNumTransToothSet(toothNos)];
    const positions = (quadrant: ToothQuadrant) =>
      places.filter((place) => Math.floor(place / 10) === quadrant).map(positionOf);
    this.topLeft = positions(ToothQuadrant.TOP_LEFT);
    this.topRight = positions(ToothQuadrant.TOP_RIGHT);
    this.bottomLeft = positions(ToothQuadrant.BOTTOM_LEFT);
    this.bottomRight = positions(ToothQuadrant.BOTTOM_RIGHT);
  }

  get isChildTooth(): boolean {
    return !!this.toothNos?.some((toothNo) => toothNo > 50 && placeOf(toothNo) !== undefined);
  }

  get isAll(): boolean {
    return this.toothNos?.length === 2 * this.wholeHalf;
  }

  get isTopAll(): boolean {
    return this.topLength === this.wholeHalf;
  }

  get isBottomAll(): boolean {
    return this.bottomLength === this.wholeHalf;
  }

  get topLength(): number {
    return this.topLeft.length + this.topRight.length;
  }

  get bottomLength(): number {
    return this.bottomLeft.length + this.bottomRight.length;
  }

  get maxQuadrant(): number[] {
    const quadrants = [this.topLeft, this.topRight, this.bottomLeft, this.bottomRight];
    return quadrants.reduce((fullest, quadrant) => (quadrant.length > fullest.length ? quadrant : fullest));
  }

  /**
   * The width that the widest quadrant needs. Lists in rows below each other use the largest of their widths, so that
   * their crosses line up.
   */
  get maxQuadrantWidth(): number {
    if (this.isAll || this.isTopAll || this.isBottomAll) return 42;
    const symbols = Math.max(this.maxQuadrant.length, 2);
    const halfSymbol = this.isChildTooth ? 5 : 4;
    return symbols * halfSymbol * 2 + halfSymbol;
  }

  private get wholeHalf(): number {
    return 2 * (this.isChildTooth ? deciduousPositions : permanentPositions);
  }
}

/** The width of a quadrant for these lists, so that their crosses line up. */
export function commonToothWidth(lists: readonly (readonly number[] | undefined)[]): number {
  return Math.max(0, ...lists.map((toothNos) => new ToothNosDetailInfo(toothNos).maxQuadrantWidth));
}
