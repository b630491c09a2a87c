/*
 * Opens sheets of several kinds from buttons: option lists in various forms, a sheet around a
 * given view, and a panel with its own title and bottom bars. Nothing is kept between taps, so
 * each opening starts from the selection written here, and the choice made is dropped.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { showBottomSheet, showModel } from "@/base-ui/sheet/bottom-sheet";
import { OptionChooseBottomSheet, showOptionsBottomSheet, showOptionsRightSheet } from "@/base-ui/sheet/options-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { Opener, Sample } from "./sample";

/**
 * The selections below are indexes into this array: [0, 2] means the first and the third unit, so
 * a new order changes what is selected.
 */
const units = ["盒", "板", "片", "粒"];

const text = (content: string) => <KivText style={[TextStyles.t16NT1, { padding: Sizes.dp16 }]}>{content}</KivText>;

/**
 * The inner view with flex 1 takes the height left between the two bars, which keeps the bottom
 * bar at the lower end.
 */
const openPanel = () =>
  showBottomPanel(
    <View style={{ flex: 1, backgroundColor: Colors.white }}>
      {BottomSheetHelper.createTitleBar("编辑用法")}
      <View style={{ flex: 1 }}>{text("一日三次，饭后服用")}</View>
      {BottomSheetHelper.createBottomBar({ text: "保存" })}
    </View>,
  );

/**
 * The bottom sheets get their indexes as an array, the right sheet as a Set. The multiple choice
 * builds OptionChooseBottomSheet itself and hands it to showBottomSheet.
 */
export const SheetsSection = (): ReactNode => (
  <>
    <Sample label="选项">
      <Opener
        text="单选"
        open={() => showOptionsBottomSheet({ title: "单位", options: units, initialSelectIndexes: [0] })}
      />
      <Opener
        text="多选"
        open={() =>
          showBottomSheet(
            <OptionChooseBottomSheet
              title="单位"
              rawOptions={units}
              initialSelectIndexes={[0, 2]}
              multiSelect
              showConfirmBtn
            />,
          )
        }
      />
      <Opener
        text="说明"
        open={() =>
          showOptionsBottomSheet({
            title: "开药方式",
            options: ["按剂", "按天"],
            optionDescs: ["每剂单独计价", "按服用天数计价"],
          })
        }
      />
      <Opener text="网格" open={() => showOptionsBottomSheet({ title: "单位", options: units, crossAxisCount: 3 })} />
      <Opener text="右侧" open={() => showOptionsRightSheet({ options: units, initialSelectIndexes: new Set([1]) })} />
    </Sample>
    <Sample label="内容">
      <Opener
        text="弹层"
        open={() => showModel({ title: "医嘱", view: text("清淡饮食，一周后复诊"), showRadius: true })}
      />
      <Opener text="面板" open={openPanel} />
    </Sample>
  </>
);
