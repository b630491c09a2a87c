/*
 * Draws button samples for the gallery, most of them with a handler that does nothing. Two grids
 * of four columns with the same cross spacing lie under each other, so the state names in the
 * first act as column headings for the toolbar buttons in the second. The cells have no other link
 * to a heading than their position, so their order matters. Below the grids come text buttons and
 * icon buttons in labelled rows.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { CloseBtn, GrayCloseBtn } from "@/base-ui/buttons/close-btn";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { KivLoadingButton } from "@/base-ui/buttons/kiv-loading-button";
import { BottomSheetCloseButton } from "@/base-ui/sheet/sheet-bars";
import { KivToolBarButtonStyle1, KivToolBarButtonStyle2 } from "@/base-ui/tool-bar/kiv-tool-bar";
import { BackButton } from "@/base-ui/views/app-bar";
import { GridView } from "@/base-ui/views/grid-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { Kept, Sample } from "./sample";

/**
 * Passed where a button should look as if it can be pressed. The third toolbar cell gets no
 * handler at all, which is what sets it apart from the first.
 */
const act = () => {};

/**
 * The second grid fills row by row: cells 1 to 4, 5 to 8, then the two danger buttons under the
 * first two headings. The empty View is cell 7; without it the disabled button would move from the
 * fourth column to the third. A press on the loading button keeps true and nothing here sets it
 * back to false.
 */
export function ButtonsSection(): ReactNode {
  return (
    <>
      <GridView crossAxisCount={4} crossAxisSpacing={Sizes.dp8}>
        {["平常", "忙", "待选择", "不可用"].map((state) => (
          <KivText key={state} style={[TextStyles.t12NT3, { textAlign: "center", marginBottom: Sizes.dp8 }]}>
            {state}
          </KivText>
        ))}
      </GridView>
      <GridView
        crossAxisCount={4}
        crossAxisSpacing={Sizes.dp8}
        mainAxisSpacing={Sizes.dp8}
        itemHeight={Sizes.dp44}
        style={{ marginBottom: Sizes.dp8 }}
      >
        <KivToolBarButtonStyle1 text="收费" onClick={act} />
        <KivToolBarButtonStyle1 text="收费" onClick={act} showIndicator />
        <KivToolBarButtonStyle1 text="收费" />
        <KivToolBarButtonStyle1 text="收费" onClick={act} disable />
        <KivToolBarButtonStyle2 text="打印" onClick={act} />
        <KivToolBarButtonStyle2 text="打印" onClick={act} showIndicator />
        <View />
        <KivToolBarButtonStyle2 text="打印" onClick={act} disable />
        <KivToolBarButtonStyle2 text="退费" onClick={act} danger />
        <KivToolBarButtonStyle2 text="退费" onClick={act} danger showIndicator />
      </GridView>
      <Sample label="文字按钮">
        <KivButton text="添加药品" onClick={act} />
        <KivButton
          text="完成"
          textStyle={TextStyles.t14NW}
          pressColor={Colors.mainColorPress}
          style={{ width: Sizes.dp52, height: Sizes.dp30, padding: 0, backgroundColor: Colors.mainColor }}
          onClick={act}
        />
        <Kept value={false}>
          {(loading, keep) => (
            <KivLoadingButton loading={loading} style={{ width: Sizes.dp80 }} onClick={() => keep(true)}>
              <KivText style={TextStyles.t14NW}>点击保存</KivText>
            </KivLoadingButton>
          )}
        </Kept>
      </Sample>
      <Sample label="图标按钮">
        <BackButton />
        <CloseBtn onClick={act} />
        <GrayCloseBtn onClick={act} />
        <BottomSheetCloseButton />
      </Sample>
    </>
  );
}
