import type { OralExaminationItem } from "@/data/medical-record/record-parts";
import { positionsOf, toothNosOf } from "@/data/medical-record/tooth-positions";
import { joinPieces, splitPieces } from "./record-pieces";

const isNoted = ({ describes }: OralExaminationItem): boolean => !!describes?.length;

/** The findings of an oral examination: those on certain teeth, and others. */
export class OralExamination {
  /** Findings on teeth. The last entry may have none yet. */
  entries: OralExaminationItem[];
  /** the one to which findings are added */
  current: OralExaminationItem | undefined;
  /** findings without teeth */
  readonly text: string;

  constructor(stored: readonly OralExaminationItem[] = []) {
    this.entries = stored.filter(({ positions }) => positions?.length).map((item) => ({ ...item }));
    this.text = joinPieces(
      stored.filter(({ positions }) => !positions?.length).flatMap(({ describes = [] }) => describes),
    );
  }

  get allToothNos(): number[] {
    return [...new Set(this.entries.flatMap(toothNosOf))].sort((one, other) => one - other);
  }

  /**
   * Call it with the teeth chosen on the chart, which shows those of all entries. New teeth get an entry that waits for
   * findings. Tapping a tooth that has an entry selects it for further findings.
   */
  choose(toothNos: readonly number[]): void {
    const known = this.allToothNos;
    const added = toothNos.filter((toothNo) => !known.includes(toothNo));
    const tapped = known.find((toothNo) => !toothNos.includes(toothNo));
    const waiting = this.entries.find((entry) => !isNoted(entry));
    const waitingToothNos = waiting ? toothNosOf(waiting) : [];

    if (added.length > 0) this.awaitFindings([...waitingToothNos, ...added]);
    else if (tapped !== undefined && waitingToothNos.includes(tapped))
      this.awaitFindings(waitingToothNos.filter((toothNo) => toothNo !== tapped));
    else if (tapped !== undefined) this.select(this.entries.findLast((entry) => toothNosOf(entry).includes(tapped))!);
  }

  select(entry: OralExaminationItem): void {
    this.entries = this.entries.filter((other) => isNoted(other) || other === entry);
    this.current = entry;
  }

  private awaitFindings(toothNos: readonly number[]): void {
    this.entries = this.entries.filter(isNoted);
    this.current = toothNos.length > 0 ? { positions: positionsOf(toothNos), describes: [] } : undefined;
    if (this.current) this.entries.push(this.current);
  }

  /** Adds a finding to the current teeth. */
  describe(finding: string): void {
    const { current } = this;
    if (current) current.describes = [...new Set([...(current.describes ?? []), finding])];
  }

  remove(entry: OralExaminationItem): void {
    this.entries = this.entries.filter((other) => other !== entry);
    if (this.current === entry) this.current = undefined;
  }

  clear(): void {
    this.entries = [];
    this.current = undefined;
  }

  /** The list as the record stores it, with the findings of the text behind those of teeth. */
  toJson(text: string): string {
    const others = splitPieces(text).map((finding) => ({ positions: [], describes: [finding] }));
    return JSON.stringify([...this.entries.filter(isNoted), ...others]);
  }
}
