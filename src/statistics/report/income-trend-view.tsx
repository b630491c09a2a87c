/*
 * Connects the income trend card to its bloc, with no points until the first report arrives.
 */
import type { ReactNode } from "react";
import { BlocBuilder } from "@/bloc/bloc-builder";
import { IncomeTrendCard } from "../views/income-trend-card";
import type { IncomeTrendBloc } from "./revenue-bloc";

/**
 * The type is a plain field of the bloc, not part of its state. Changing it also requests a
 * reload, whose states redraw the card.
 */
export const IncomeTrendView = ({ bloc }: { bloc: IncomeTrendBloc }): ReactNode => (
  <BlocBuilder
    bloc={bloc}
    build={({ report = [], loading, loadError }) => (
      <IncomeTrendCard
        type={bloc.incomeTrendLabelType}
        points={report}
        loading={loading}
        error={loadError}
        onChangeType={(type) => bloc.requestUpdateIncomeTrendLabelType(type)}
      />
    )}
  />
);
