/*
 * Turns the numeric codes in the clinic's configuration into one line of text; a missing or
 * unknown code adds nothing.
 */
import type { GetStatConfigSelectRsp } from "../data/operation-records";

// Explains the clinic's rules for counting, shown below the figures.

const debtTimings: Record<number, string> = { 1: "欠费在发生时计入", 2: "欠费在还款时计入" };
const commissionTypes: Record<number, string> = { 1: "按实收金额计算", 2: "按原价计算" };

/**
 * Without a configuration the timing is 0, which has no text, so only the note about refunds
 * remains.
 */
export const incomeRules = ({ arrearsStatTiming = 0 }: GetStatConfigSelectRsp = {}): string =>
  ["已扣除退费", debtTimings[arrearsStatTiming]].filter(Boolean).join("，");

/**
 * Type 2 with timing 1 gives "按原价计算，欠费在发生时计入"; with neither known, the result is an empty string.
 */
export const performanceRules = ({
  commissionType = 0,
  arrearsCommissionTiming = 0,
}: GetStatConfigSelectRsp = {}): string =>
  [commissionTypes[commissionType], debtTimings[arrearsCommissionTiming]].filter(Boolean).join("，");
