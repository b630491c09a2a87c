const list = (texts: string) => texts.split(" ");

/** Phrases that the pages of the medical record offer to insert. */
export const Intellisense = {
  mainComplain: {
    symptomList: list(
      "发热 咳嗽 咳痰 咽痛 鼻塞 流涕 头痛 头晕 乏力 胸闷 胸痛 心悸 气短 腹痛 腹胀 腹泻 便秘 恶心 呕吐 反酸 食欲不振 失眠 腰痛 关节痛 颈肩痛 皮疹 皮肤瘙痒 尿频 尿急 尿痛 月经不调 痛经",
    ),
    /** added after a symptom without a separator */
    extentCommonList: list(
      "半天 1天 2天 3天 1周 2周 1月 3月 半年 1年 数年 轻微 明显 剧烈 反复发作 持续不缓解 阵发性 加重1天 加重3天 夜间加重",
    ),
  },
  history: {
    symptomList1: list("既往体健 否认慢性病史 否认传染病史 否认手术外伤史 否认输血史"),
    symptomList2: list("否认药物过敏史 否认食物过敏史 预防接种史随当地 否认家族遗传病史"),
    pasts: list(
      "高血压 糖尿病 冠心病 高脂血症 脑梗死 心律失常 慢性胃炎 胃溃疡 脂肪肝 乙肝 胆结石 肾结石 哮喘 慢性支气管炎 肺结核 甲亢 甲减 痛风 贫血 颈椎病 腰椎间盘突出 肿瘤 手术史 外伤史",
    ),
    /** "过敏" is added after these */
    allergic1: list("青霉素 头孢 磺胺 阿司匹林 链霉素 碘造影剂 破伤风抗毒素"),
    allergic2: list("海鲜 牛奶 鸡蛋 花生 坚果 芒果 酒精"),
    allergic3: list("花粉 尘螨 动物毛发 乳胶 金属 紫外线"),
    personal1: list("吸烟 偶尔吸烟 已戒烟 饮酒 偶尔饮酒 已戒酒"),
    personal2: list("熬夜 久坐 饮食不规律 喜食辛辣 喜食甜食 有粉尘接触史 有毒物接触史"),
    personal3: list("无不良嗜好 无吸烟史 无饮酒史 生活规律 无疫区居住史"),
  },
  obstetricalHistory: {
    maritalStatusList: list("未婚 已婚 离异 丧偶 未婚有性生活"),
    /** Don't change the form of these texts: the page reads the counts from them. */
    fertilitySituationList: list("孕0 孕1 孕2 孕3 孕4 产0 产1 产2 产3 产4"),
    meridionalChromaList: list("量正常 量多 量少 色红 色淡红 色暗红 色紫暗 质稀 质稠 有血块 无血块 无痛经 有痛经"),
    leukorrheaSituationList: list("白带正常 白带量多 白带量少 色白 色黄 色黄绿 带血丝 质稀 豆渣样 有异味 无异味"),
  },
  /** Position, label, symptom and time are combined to a phrase, such as "左上后牙冷热刺激痛3天". */
  dentistry: {
    toothPos: list("左上 右上 左下 右下 上颌 下颌 全口"),
    toothLabel: list("前牙 后牙 磨牙 智齿 乳牙 义齿 牙龈"),
    symptoms: list(
      "自发痛 冷热刺激痛 咬合痛 夜间痛 肿痛 出血 松动 缺失 折断 龋坏 有洞 食物嵌塞 敏感 变色 排列不齐 充填物脱落 牙冠脱落",
    ),
    timeList: list("1天 2天 3天 1周 2周 1月 3月 半年 1年 数年"),
    requirementsList: list("要求检查 要求治疗 要求拔牙 要求补牙 要求镶牙 要求种牙 要求洁牙 要求美白 要求正畸 复诊"),
  },
};
