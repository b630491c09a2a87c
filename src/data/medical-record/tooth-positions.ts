import { type OralExaminationItem, PositionsStrObj } from "./record-parts";

const { topLeft, topRight, bottomRight, bottomLeft } = PositionsStrObj;
/** the order is that of the first digit of tooth numbers: 1, 2, 3, 4 */
const quadrants = [topLeft, topRight, bottomRight, bottomLeft];

/** Groups permanent teeth by quadrant, as an oral examination stores them. */
export const positionsOf = (toothNos: readonly number[]): OralExaminationItem["positions"] =>
  quadrants
    .map((position, index) => ({
      position,
      dataNo: toothNos.filter((toothNo) => Math.floor(toothNo / 10) === index + 1).map((toothNo) => toothNo % 10),
    }))
    .filter(({ dataNo }) => dataNo.length > 0);

/** Other programs may name the last quadrant in another way. */
export const toothNosOf = ({ positions = [] }: OralExaminationItem): number[] =>
  positions.flatMap(({ position = bottomLeft, dataNo = [] }) =>
    dataNo.map((place) => (quadrants.indexOf(position) + 1 || quadrants.length) * 10 + Number(place)),
  );
