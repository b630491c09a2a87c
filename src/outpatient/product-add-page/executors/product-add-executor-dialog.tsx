/*
 * Shows the choice of doctors and nurses in a bottom panel: a pair of fields for each product or,
 * in batch mode, one pair above a list of products to check. The fields deal in texts, so people
 * with equal labels are numbered, and a picked text is traced back by its position among the
 * labels. What is shown comes from the bloc's state, and a choice returns to the bloc as a
 * request. The bloc also decides whether the bottom button ends batch mode or closes the dialog.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseBlocComponent } from "@/base-ui/base-component";
import { KivBasePanel } from "@/base-ui/panel/kiv-base-panel";
import { KivChoose } from "@/base-ui/settings/radio-box";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { TagPanel } from "@/base-ui/widgets/medicine/tag-panel";
import { MedicineUsageKeyboard } from "@/base-ui/widgets/medicine/usage-keyboards";
import { namedOption } from "@/base-ui/widgets/medicine/usage-options";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { LineAction } from "../../prescription-editor/cells/line-action";
import {
  type Executor,
  type ExecutorOptions,
  type Executors,
  ProductAddExecutorDialogBloc,
} from "./product-add-executor-dialog-bloc";

export type { Executor, ExecutorOptions, Executors } from "./product-add-executor-dialog-bloc";

/**
 * Only the id "" reads as nobody in particular. With an undefined id and no name the text is
 * empty, so the field looks unfilled.
 */
const nameOf = ({ id, name = "" }: Executor): string => (id === "" ? "不指定" : name);

/** The department distinguishes the entries of a doctor who works in several. */
const labelOf = (executor: Executor): string => joinTexts([nameOf(executor), executor.departmentName], "，");

/**
 * The department counts only for people with an id, since a doctor is listed once for each
 * department. The ids "" and undefined differ, so `nobody` isn't the same as no choice.
 */
const isSame = (one: Executor, other: Executor): boolean =>
  one.id === other.id && (!one.id || one.departmentId === other.departmentId);

/** The person whom all have in common. */
const commonOf = ([first = {}, ...others]: (Executor | undefined)[]): Executor | undefined =>
  others.every((other = {}) => isSame(other, first)) ? first : undefined;

/** People with the same name get numbers. */
function labelsOf(list: readonly Executor[]): string[] {
  // A field reports only the picked text, so equal labels would all lead to the first namesake.
  // Three entries labelled "A" become "A", "A（2）" and "A（3）". The order is that of `list`, which
  // lets an index in one serve for the other.
  const labels = list.map(labelOf);
  return labels.map((label, index) => {
    const namesakes = labels.slice(0, index).filter((other) => other === label).length;
    return namesakes > 0 ? `${label}（${namesakes + 1}）` : label;
  });
}

/**
 * Offers the people as options to pick. The labels must be the numbered ones from `labelsOf`,
 * because the picked text is looked up among them.
 */
class ExecutorKeyboard extends MedicineUsageKeyboard {
  constructor(
    initial: string,
    private readonly labels: readonly string[],
  ) {
    super(initial);
  }

  build(textInput: KivTextInput): ReactNode {
    return TagPanel.createTagPanel(this.labels.map(namedOption), 2, this.initial, "", { textInput });
  }
}

interface FieldProps {
  title: string;
  list: readonly Executor[];
  value: Executor | undefined;
  onChange: (executor: Executor) => void;
}

function ExecutorField({ title, list, value = {}, onChange }: FieldProps): ReactNode {
  const labels = labelsOf(list);
  // `findIndex` gives -1 for someone who isn't in the list, for example while the people are still
  // loading. `labels[-1]` is undefined, so the person's own label is shown instead of an empty
  // field.
  const present = labels[list.findIndex((executor) => isSame(executor, value))] ?? labelOf(value);
  return (
    <CustomInput
      type="select"
      placeholder={title}
      value={present}
      style={{ flex: 1 }}
      customKeyboardBuilder={new ExecutorKeyboard(present, labels)}
      onChange={(label) => {
        // A text that matches no label gives `list[-1]`, which is undefined, and the choice stays
        // as it was.
        const chosen = list[labels.indexOf(label)];
        if (chosen) onChange(chosen);
      }}
    />
  );
}

/** Asks which doctors and nurses carry products out. */
export class ProductAddExecutorDialog extends BaseBlocComponent<ProductAddExecutorDialogBloc, ExecutorOptions> {
  /** Answers nothing when it is closed. */
  static show(options: ExecutorOptions): Promise<Executors | undefined> {
    return showBottomPanel(<ProductAddExecutorDialog {...options} />);
  }

  constructor(props: ExecutorOptions) {
    super(props);
    // The bloc takes the options once, here; props that change later don't reach its maps.
    this.bloc = new ProductAddExecutorDialogBloc(props);
  }

  override renderContent(): ReactNode {
    const { goodsInfoList } = this.props;
    // The switch to batch mode is offered only for two or more products, so a single one is set
    // through its own fields.
    const { isBatchEdit, currentGoodsInfoBatchList } = this.bloc.currentState;
    const count = currentGoodsInfoBatchList.size;
    return (
      <View style={{ flex: 1, backgroundColor: Colors.window_bg }}>
        {BottomSheetHelper.createTitleBar("执行人")}
        <KivScrollView style={{ flex: 1 }}>
          {goodsInfoList.length > 1 && (
            <View style={{ ...KIVStyles.rowAlignCenterSpaceBetween, paddingHorizontal: Sizes.dp20 }}>
              <KivText style={TextStyles.t14NT2}>
                {isBatchEdit ? `已选${count}项` : `共${goodsInfoList.length}项`}
              </KivText>
              <LineAction name={isBatchEdit ? "逐项设置" : "批量设置"} onClick={() => this.bloc.requestChangeMode()} />
            </View>
          )}
          {isBatchEdit && (
            <Card>
              <View style={{ height: Sizes.dp12 }} />
              {this.renderFields()}
            </Card>
          )}
          <Card>{goodsInfoList.map((goods, index) => this.renderProduct(goods, index === 0))}</Card>
        </KivScrollView>
        {BottomSheetHelper.createBottomBar({
          text: isBatchEdit ? "完成批量设置" : "确定",
          // The same request serves both button texts, since the bloc itself checks the mode.
          onClick: () => this.bloc.requestSaveInfo(),
        })}
        <SafeAreaBottomView />
      </View>
    );
  }

  /** The fields for one product, or for all that are checked. */
  private renderFields(goods?: GoodsInfo): ReactNode {
    // With `goods`, a choice goes to that product; without it, the request carries no product and
    // the bloc applies it to the checked ones.
    const { bloc } = this;
    const { doctorList, nurseList, currentDoctorList, currentNurseList } = bloc.currentState;
    // The fields show a person only if all these products share that person. If one has doctor A
    // and another B, `commonOf` gives undefined and the field is empty, as it is when nothing is
    // checked. Picking someone then overwrites both A and B.
    const keys = goods ? [goods.scrollKey] : [...bloc.currentState.currentGoodsInfoBatchList];
    return (
      <View style={{ flexDirection: "row", gap: Sizes.dp8, paddingBottom: Sizes.dp12 }}>
        <ExecutorField
          title="医生"
          list={doctorList}
          value={commonOf(keys.map((key) => currentDoctorList.get(key)))}
          onChange={(doctor) => bloc.requestChangeDoctor(doctor, goods)}
        />
        <ExecutorField
          title="护士"
          list={nurseList}
          value={commonOf(keys.map((key) => currentNurseList.get(key)))}
          onChange={(nurse) => bloc.requestChangeNurse(nurse, goods)}
        />
      </View>
    );
  }

  private renderProduct(goods: GoodsInfo, isFirst: boolean): ReactNode {
    const { bloc } = this;
    const { isBatchEdit, currentGoodsInfoBatchList, currentDoctorList, currentNurseList } = bloc.currentState;
    // In batch mode the current people appear as plain text beside the check mark, without
    // departments. A product without an entry contributes an empty name.
    const people = [currentDoctorList, currentNurseList].map((list) => nameOf(list.get(goods.scrollKey) ?? {}));
    // Built once because both layouts below place the same name.
    const name = <KivText style={[TextStyles.t16NT1, { flex: 1 }]}>{goods.displayName}</KivText>;
    return (
      <View key={goods.scrollKey} style={isFirst ? {} : KIVStyles.topLine}>
        {isBatchEdit ? (
          <KivView
            style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp12, minHeight: Sizes.dp48 }}
            continuousClick
            onClick={() => bloc.requestChangeBatchList(goods)}
          >
            <KivChoose selected={currentGoodsInfoBatchList.has(goods.scrollKey)} size={Sizes.dp20} />
            {name}
            <KivText style={TextStyles.t14NT2}>{joinTexts(people, "、")}</KivText>
          </KivView>
        ) : (
          <>
            <View style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp44 }}>{name}</View>
            {this.renderFields(goods)}
          </>
        )}
      </View>
    );
  }
}

/**
 * A `const` can't be used before this line has run. The class above may refer to it because
 * rendering starts only after the module has loaded.
 */
const Card = ({ children }: { children: ReactNode }): ReactNode => (
  <KivBasePanel
    panelStyle={{ marginHorizontal: Sizes.dp8, marginTop: Sizes.dp8 }}
    contentStyle={{ paddingHorizontal: Sizes.dp12 }}
  >
    {children}
  </KivBasePanel>
);
