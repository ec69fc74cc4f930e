import type { SpecialColumns } from "./table_rows";

/** Columns of the data tables. `npx vitest run tests/game_data -u` generates this file from them. */
export interface TableRows {
  ADSConfigData: {
    ID: number;
    name: string;
    coolTime: number;
    ADSModel: number;
    times: number;
  };
  AccumulateChargeConfigData: {
    ID: number;
    content: string[];
    round: number;
    isPermanent: number;
  };
  AccumulateRechargeConfigData: {
    ID: number;
    content: string[];
    count: number;
    us_count: number;
    activetyID: number;
    name: string;
  };
  ActivityConfigData: {
    ID: number;
    ActType: string;
    Type: number;
    Priority: number;
    Name: string;
    Content: string;
    BannerCDN: string;
    Jump: string;
    HelpName: string;
    ButText: string;
    TimeType: number;
    BeginTime: string;
    RunTime: number;
    RestTime: number;
    Version: string;
  };
  ActivityPreviewConfigData: {
    ID: number;
    Name: string;
    Content: string;
    IconCDN: string;
    BeginTime: string;
    RunTime: number;
    DailyReward: string;
    TargetType: string;
  };
  ActivityStoreConfigData: {
    ID: number;
    actID: number;
    priority: number;
    productId: string;
    finishShow: number;
  };
  ActivitySubConfigData: {
    ID: number;
    ActType: string;
    Priority: number;
    RelatedActID: number;
    Name: string;
    BeginTime: string;
    RunTime: number;
    Version: number;
    storeID: number;
    itemID: number;
    itemID2: number;
  };
  ActivityVariableConfigData: {
    ID: number;
    desc: string;
    activityID: number;
    function: string;
    field1: string;
    field2: number;
  };
  ArenaCommonData: {
    ID: number;
    name: string;
    defaultScore: number;
    fightersRange: number;
    ticket: string;
    ticketsPrice: string;
    refreshListItemId: number;
    refreshListCount: number[];
    refreshListMax: number;
    maxFightersNum: number;
    freeFightTimes: number;
    openTime: number[];
    closeTime: number[];
    stopGroupTime: number[];
    refreshTime: string;
    gameRecordNum: number;
    rankingBoardNum: number;
    kingNum: number;
    AllowServer: SpecialColumns["ArenaCommonData"]["AllowServer"];
    BanList: number[];
    RecoverRate: number;
  };
  ArenaGroupData: {
    ID: number;
    name: string;
    playerNum: number;
    serverRange: number;
    upNum: number;
    constantNum: number;
    downNum: number;
    keepRate: number;
    IsSupport: number;
    Title: number;
    BattleRate: number;
    MaxNum: number;
    RobotFpRate: number;
  };
  ArenaRewardData: {
    ID: number;
    rankLevel: number;
    name: string;
    rankStart: number;
    rankEnd: number;
    weeklyRewards: string[];
    dailyRewards: string[];
    kingRewards: string[];
  };
  ArtifactAwakeConfigData: {
    ID: number;
    OriginId: number;
    AwakeLevel: number;
    ExpCount: number;
    CostCount: string;
    NextId: number;
    TakeAttributes: string[];
    BattleAttributes: string[];
  };
  ArtifactConfigData: {
    ID: number;
    GroupId: number;
    StarLevel: number;
    CostCount: number;
    NextId: number;
    ReturnCount: number;
    TakeAttributes: string[];
    BattleAttributes: string[];
    BattleSkillIIds: string;
    ExpGain: number;
  };
  AttributeFormulaConfigData: {
    BaseAttack: number;
    IncreaseAttack: number;
    BaseHp: number;
    IncreaseHp: number;
    BaseRecover: number;
    IncreaseRecover: number;
    BaseAttackSpeed: number;
    IncreaseAttackSpeed: number;
    BaseCrit: number;
    IncreaseCrit: number;
    BaseCritDmg: number;
    IncreaseCritDmg: number;
    BaseDoubleShots: number;
    IncreaseDoubleShots: number;
    BaseTripleShots: number;
    IncreaseTripleShots: number;
  };
  BaoKuProgressData: {
    ID: number;
    barType: number;
    setTimes: number;
  };
  BaoKuRewardPoolData: {
    ID: number;
    ItemId: number;
    Count: number;
    MinDrawTimes: number;
    MaxRewardTimes: number;
    NormalWeight: number;
    ShowNormalRate: number;
    SeniorWeight: number;
    ShowSeniorRate: number;
    Guaranteed: string[];
    ShowType: number;
  };
  BaseMountConfigData: {
    ID: number;
    Rank: number;
    Level: number;
    LevelExp: string;
    RankExp: string;
    isMaxLevel: number;
    SkinId: string;
    LevelOwnAttributes: string[];
    RankOwnAttributes: string[];
    BaseMountItemId: number;
    OffsetY: number;
    ShadowOffsetY: number;
    ShadowOffsetX: number;
    ShadowWidth: number;
    Scale: number;
    UIOffsetXY: string;
  };
  BattlePassBaseConfigData: {
    ID: number;
    OpenTime: string;
    productID: string;
    SeniorproductID: string;
    TitleName: string;
    MainIcon: string;
    Titlebg: string;
    TitleSpine: string;
    levellimit: number;
    lockItem: number;
    advanceItem: number;
    SeniorItem: number;
    Exp: number;
    ExtraExp: number;
    advancedReward: string;
    advancedCount: number;
    isShow: number;
    popwindow: string;
    popExtra: string;
    TitleNamebg: string;
  };
  BattlePassRewardConfigData: {
    ID: number;
    Level: number;
    bp: number;
    normalReward: string;
    advancedReward: string;
    SeniorReward: string;
  };
  BingoRewardConfigData: {
    ID: number;
    Version: number;
    Type: number;
    TypeParam: number;
    Content: string;
  };
  BlessingConfigData: {
    ID: number;
    Categoty: number;
    Attribute: string;
    Count: number;
    Duration: number;
    Name: string;
    Description: string;
  };
  BoxConfigData: {
    ID: number;
    displayName: string;
    des: string;
    type: string;
    star: number;
    times: number;
    rewards: number[];
  };
  BoxRewardConfigData: {
    ID: number;
    itemId: number;
    range: string;
    fix: number;
    weight: number;
  };
  ChampionEnemyConfigData: {
    ID: number;
    DanId: number;
    RobotId: number;
  };
  ChampionRewardsConfigData: {
    ID: number;
    Ranking: string;
    DanId: number;
    Type: number;
    Items: string;
    BoxIcon: string;
  };
  ChampionSegmentConfigData: {
    ID: number;
    Dan: string;
    StartScore: number;
    BlopCount: number;
    RobotScoreRandom: number[];
    RobotInfoRange: number[];
    RobotNum: number;
  };
  ChatNoticeConfigData: {
    ID: number;
    shareData: string;
    productId: string;
    Desc: string;
    GotoWeb: string;
    jumpdata: string;
    unlock: string;
  };
  CollectionConfigData: {
    ID: number;
    type: string;
    unitName: string;
    unitItems: number[];
    maxLevel: number;
    levelStep: number;
    attribute: string;
    Unlock: string;
  };
  CommunityConfigData: {
    ID: number;
    icon: string;
    des: string;
    defaultCount: string;
    BeginTime: string;
    RunTime: number;
  };
  ContractAttrPoolConfigData: {
    ID: number;
    attr_1_name: string;
    attr_1_weight: number;
    attr_2_name: string;
    attr_2_weight: number;
    attr_3_name: string;
    attr_3_weight: number;
    attr_4_name: string;
    attr_4_weight: number;
    attr_5_name: string;
    attr_5_weight: number;
    attr_6_name: string;
    attr_6_weight: number;
    attr_7_name: string;
    attr_7_weight: number;
    attr_8_name: string;
    attr_8_weight: number;
    attr_9_name: string;
    attr_9_weight: number;
    attr_10_name: string;
    attr_10_weight: number;
    attr_11_name: string;
    attr_11_weight: number;
    attr_12_name: string;
    attr_12_weight: number;
    attr_13_name: string;
    attr_13_weight: number;
    attr_14_name: string;
    attr_14_weight: number;
    attr_15_name: string;
    attr_15_weight: number;
    attr_16_name: string;
    attr_16_weight: number;
    attr_17_name: string;
    attr_17_weight: number;
    attr_18_name: string;
    attr_18_weight: number;
    attr_19_name: string;
    attr_19_weight: number;
    attr_20_name: string;
    attr_20_weight: number;
  };
  ContractColorPoolConfigData: {
    ID: number;
    attrColor: string;
    min_value: number;
    max_value: number;
    show_value: number;
    isShowRecommend: number;
  };
  ContractConfigData: {
    ID: number;
    ContractID: number;
    quenching: string;
    LevelItem: string;
    lockItem: string;
    attrPoolId: number;
    soleProps: string[];
    recommendProps: string[];
    Name: string;
    Desc: string;
    fix_attr: string[];
  };
  CujvBigRewardContentConfigData: {
    ID: number;
    levels: number[];
    reward: string[];
  };
  CujvProcessbarConfigData: {
    ID: number;
    count: number;
    reward: string;
  };
  DBListConfigData: {
    ID: number;
    RoleID: number;
    Attribute: string;
  };
  DBProcessConfigData: {
    ID: number;
    count: number;
    reward: string;
  };
  DecorationConfigData: {
    ID: number;
    type: number;
    skill: SpecialColumns["DecorationConfigData"]["skill"];
    time: number;
    isDefault: number;
    isShow: number;
  };
  Draw10000TimeData: {
    ID: number;
    storeID: string;
    BeginTime: number;
    EndTime: number;
  };
  DrawCardConfigData: {
    ID: number;
    exp: number;
    level: number;
    type: string;
    whitePoolId: number;
    whiteWeight: number;
    greenPoolId: number;
    greenWeight: number;
    bluePoolId: number;
    blueWeight: number;
    purplePoolId: number;
    purpleWeight: number;
    orangePoolId: number;
    orangeWeight: number;
    cyanPoolId: number;
    cyanWeight: number;
    redPoolId: number;
    redWeight: number;
  };
  DrawCardConstConfigData: {
    ID: number;
    minDrawItemId: number;
    minDrawPrice: number;
    minDrawCount: number;
    maxDrawItemId: number;
    maxDrawPrice: number;
    maxDrawCount: number;
    proDrawItemId: number;
    proDrawPrice: number;
    proDrawCount: number;
    adCallinitial: number;
    adAdd: number;
    adAddMaxCount: number;
    proUnlockLevel: number;
    openTaskId: number;
    maxLevel: number;
  };
  DungeonMountConfigData: {
    ID: number;
    MountStartID: number;
    MountEndID: number;
    MountATKPower: number;
    MountHPPower: number;
    MountFirstReward: string;
    MountPassReward: string;
  };
  EffectActionData: {
    ID: number;
    actionId: string;
    action: number;
    y: string;
    curves: number[][][] | string;
    easing: string;
  };
  EffectSkinData: {
    ID: number;
    effectId: string;
    prefab: string;
    sprite: string;
    spineSkin: string;
    spineAnim: string;
    aniClip: string;
    duration: number;
    actSpineSeq: string;
    fireSpineSeq: string;
    hitSpineSeq: string;
    sound: string;
    soundVolume: number;
    hitTime: number;
    adaptAngle: number;
    rotation: number;
  };
  EquipmentConfigData: {
    ID: number;
    MaxLevel: number;
    MaxShard: number;
    OwnAttribute: string;
    TakeAttribute: string;
    Priority: number;
    NextId: number;
  };
  ExchangeGoodsConfigData: {
    ID: number;
    exchangeCost: string;
    exchangeItems: string;
    limitCount: number;
    unlockCondition: string;
  };
  ExchangeItemsConfigData: {
    ID: number;
    name: string;
    content: string[];
    num: number;
    pos: string;
    typeId: string;
    actId: number;
    subActId: number;
    consume: string;
  };
  ExchangeStoreConfigData: {
    ID: number;
    name: string;
    goodsID: number[];
    refreshType: number;
    startTime: string;
    endTime: string;
    actId: number;
    actChildId: number;
  };
  FarmCropConfigData: {
    ID: number;
    name: string;
    growTime: number;
    halfTime: number;
    image: string;
    rRewards: string[];
    sRewards: string[];
    stealTimes: number;
    landEffect: string;
    stealMan: string;
    price: number;
  };
  FarmCropEventConfigData: {
    ID: number;
    cropID: number;
    type: number;
    startTime: number;
    waitTime: number;
    runTime: number;
    rRewardsDown: number;
    helpRewards: string[];
  };
  FarmGrowConfigData: {
    ID: number;
    fruitID: number;
    level: number;
    experience: number;
    image: string;
    rewards: string;
    noActRewards: string;
    ripe: number;
  };
  FarmLevelConfigData: {
    ID: number;
    needExp: number;
  };
  FarmSeedConfigData: {
    ID: number;
    type: number;
    fruitID: number;
    income: string;
    farmLevel: number;
    fruitRes: string;
  };
  FarmSpclCropConfigData: {
    ID: number;
    name: string;
    turnTimes: string;
    shareTimes: string;
    turnCost: string;
    turntableID: string;
    shareID: string;
  };
  FarmStealTimeConfigData: {
    ID: number;
    stealSeconds: number;
  };
  FarmTurntableConfigData: {
    ID: number;
    score: number;
    scoreLevel: number;
    message: string;
    color: string;
    weight: number;
    rewards: string[];
  };
  FashionConfigData: {
    ID: number;
    HeroID: number;
    RoleID: number;
    Quality: number;
    UnlockID: string;
    ShowWay: number;
    FashionName: string;
    OwnAttributes: string;
    Order: number;
  };
  FettersConfigData: {
    ID: number;
    Name: string;
    Desc: string;
    GloopIds: number[];
    MaxLevel: number;
    LevelNeed: number[];
    Attribute: string;
    Unlock: string;
  };
  FieldStateConfigData: {
    ID: number;
    Type: number;
    Difficulty: number;
    HighLevel: number;
    LowLevel: number;
    Stage: number;
    Title: string;
    Map: string;
    FightSize: number;
    LastTime: number;
    BornPos: number;
    AutoMove: number;
    BossFieldID: number;
    ZoneSkills: number[];
    UnitIDs: string;
    ATKPower: number;
    HPPower: number;
    PosesX: string;
    PosesY: string;
    Refresh: number;
    Recycle: number;
    ParentID: number;
    NextID: number;
    IncomeId: number;
    Reward: number;
    CoinIncome: number;
    DropId: number;
    Minute: number;
  };
  FlyBoxConfigData: {
    ID: number;
    typeId: number;
    Attribute: string;
    Count: number;
    Description: string;
    weight: number;
  };
  GVGAwardConfigData: {
    ID: number;
    RewardType: number;
    WarIdStart: number;
    WarIdEnd: number;
    RankSart: number;
    RankEnd: number;
    Items: string[];
  };
  GVGCityRandomConfigData: {
    ID: number;
    MapId: number;
    HomeCity: number[];
  };
  GVGGroundConfigData: {
    ID: number;
    Image: string;
    Color: string;
  };
  GVGMapConfigData: {
    ID: number;
    Y: number;
    X: number;
    GroundType: number;
    Type: number;
    RoadType: number;
    Name: string;
  };
  GVGMapPathConfigData: {
    ID: number;
    FromCity: number;
    ToCity: number;
    Path: number[];
  };
  GVGMapRelationConfigData: {
    ID: number;
    Type: number;
    BuildingImage: string;
    AroundCity1: number;
    AroundCity2: number;
    AroundCity3: number;
    AroundCity4: number;
    AroundCity5: number;
    AroundCity6: number;
  };
  GVGMapTypeConfigData: {
    ID: number;
    Type: number;
    BuildingImage: string;
    CityHp: number;
    CityScore: number;
    PoseY: number;
    Scale: number;
  };
  GVGParamConfigData: {
    ID: number;
    ParameterName: string;
    Parameter: string;
  };
  GVGTimeConfigData: {
    ID: number;
    TimeType: string;
    Week: number;
    BeginTime: number[];
    RunTime: number;
  };
  GVGWarIdShowConfigData: {
    ID: number;
    WarId: number;
    WarIdShow: number;
  };
  GlobalConfigData: {
    ID: number;
    Value: string;
    Desc: string;
  };
  GloopGrowthData: {
    ID: number;
    Process: number;
  };
  GloopHandBookData: {
    ID: number;
    roleName: string;
    skill: string[];
    skillUnlock: number[];
    maxLevel: number;
    upLevelExpend: number;
    upLevelItemId: string;
    upLevelAddExp: number;
    quality: string;
    selfInitSkill: number;
    selfSkill: number;
    selfbreakSkillID: number;
    selfpassiveSkillID: number[];
    selfextraSkillID: number[];
    selfSkillPVP: number;
    selfbreakSkillIDPVP: number;
    selfpassiveSkillIDPVP: number[];
    selfextraSkillIDPVP: number[];
    selfSkillUnlockLevel: number;
    selfpassiveSkillUnlockLevel: number[];
    getPath: string;
    noumenonId: number;
    fragmentID: number;
    race: number;
    Location: number;
    arrayal: number;
    SSConsume: number;
    limit: number;
  };
  GloopPromoteConfigData: {
    ID: number;
    quality: string;
    star: number;
    maxLevel: number;
    itemConsume: string[];
    fragmentConsume: number;
    attrValue: number;
    skillLevel: number;
    passiveLevel: string;
    extraIndex: number;
    extraLevel: number;
  };
  GoldConsumeConfigData: {
    ID: number;
    PropName: string;
    MaxLevel: number;
    BaseGold: number;
    GoldPower: number;
  };
  GoodLuckConfigData: {
    ID: number;
    content: string;
    cardType: number;
    subActId: number;
  };
  GoodLuckOrderConfigData: {
    ID: number;
    rank: number;
    itemID: number;
    cardType: number;
    subActId: number;
  };
  GuardConfigData: {
    ID: number;
    Name: string;
    BookLevel: number;
    Holes: number;
    Attributes: string[];
    Weights: number[];
    Cost: string;
  };
  GuideBookConfigData: {
    ID: number;
    type: number;
    chapter: number;
    taskId: number;
    unlockLevel: string;
    levelDesc: string;
    systemDesc: string;
    content: string;
    isSenior: number;
    productId: string;
  };
  GuideConfigData: SpecialColumns["GuideConfigData"];
  GuildBossConfigData: {
    ID: number;
    Name: string;
    SceneId: number;
    RealKillHpRatio: number;
    ChallengeReward: string[];
    RankReward: string[];
    KillReward: string[];
  };
  GuildDialogueConfigData: {
    ID: number;
    Dialogue: string;
  };
  GuildGrowConfigData: {
    ID: number;
    Count: number;
    ExpCount: number;
    Reward: string[];
  };
  GuildScieneConfigData: {
    ID: number;
    Type: number;
    Name: string;
    Desc: string;
    StageCount: number;
    ShowType: number;
    AttrValues: string;
    Costs: number;
    ParentIds: number[];
    ParentLv: SpecialColumns["GuildScieneConfigData"]["ParentLv"];
  };
  HelpConfigData: {
    ID: number;
    name: string;
    desc: string;
    icon: string;
  };
  HeroDrawData: {
    ID: number;
    title: string;
    subtitle: string;
    consume: string;
    timeType: number;
    condition: string[];
    help: string;
  };
  HeroDrawProbData: {
    ID: number;
    cardPoolId: number;
    reward: string;
    weight: number;
    limit: number;
    maxnum: number;
    special: number;
  };
  ItemConfigData: {
    ID: number;
    name: string;
    desc: string;
    itemType: number;
    itemDetailType: number;
    quality: number;
    itemIcon: string;
    itemTypeDesc: string;
    goToSystem: string;
  };
  KuangShanACTConfigData: {
    ID: number;
    Type: number;
    Depth: number;
    Reward: string;
  };
  LandMeatConfigData: {
    ID: number;
    energyLimit: number;
    energyCost: number;
    resettingTime: string;
    refreshTime: string;
    energyRestore: number;
    neighborNumber: number;
    neighborLazy: string;
    neighborRange: string;
    neighborLazyRange: string;
    rewardFastScale: string;
    timeOut: string;
  };
  LandMeatTypeConfigData: {
    ID: number;
    refreshWeight: number;
    boxID: number[];
    holdTime: number[];
    rewardShow: string;
  };
  LandVassalConfigData: {
    ID: number;
    energyCost: number;
    vassalLimit: number;
    protectTime: number;
    levyScale: string;
    levyLimit: number;
    energyCostHelp: number;
    helpReward: number;
  };
  LegendDrawCardData: {
    ID: number;
    itemId: number;
    guarantee: number;
    UnlockCondition: string;
  };
  LineupConfigData: {
    ID: number;
    UnlockCondition: string;
    Desc: string;
  };
  LinkageCardConfigData: {
    ID: number;
    Color: number;
    Value: number;
    Themed: number;
    NormalItemId: number;
    StarItemId: number;
    Message: string;
    Image: string;
  };
  LinkageCardVersionConfigData: {
    ID: number;
    CardThemeId: number;
    DrawConsumeItemId: number;
    CDKPrefix: string;
    BackImage: string;
    Title: string;
    SpecialName: string;
    BeginTime: string;
    RunTime: number;
  };
  MailConfigData: {
    ID: number;
    des: string;
    rewards: number[];
    ADSModel: number;
    validTime: number;
    content: string;
  };
  MineFightDanConfigData: {
    ID: number;
    Dan: string;
    GroupScore: number;
    RobotFirstScore: number;
    RobotScoreRandom: number[];
    UpLevel: number[];
    UnchangedLevel: number[];
    DownLevel: number[];
    Dans: number[];
    RobotInfoRange: number[];
  };
  MineFightRewardsConfigData: {
    ID: number;
    DanId: number;
    Ranking: string;
    BoxIcon: string;
    Items: string;
  };
  MineFightScoreConfigData: {
    ID: number;
    Dan: string;
    MineOreID: number[];
    MineScore: number;
  };
  MineMoldConfigData: {
    ID: number;
    name: string;
    moldIcon: string;
    position: string;
  };
  MineOreConfigData: {
    ID: number;
    name: string;
    desc: string;
    boxID: number;
    oreIcon: string;
    showType: number;
  };
  MultiRechargeConfigData: {
    ID: number;
    Days: number;
    ProductId: string;
    Rewards: string;
    Effect: string;
  };
  MultiServerLogicConfigData: {
    ID: number;
    ServerCountPerPartition: number;
  };
  MultiServerPartitionConfigData: {
    ID: number;
    Name: string;
  };
  NewShardsRequiredConfigData: {
    ID: number;
    Type: number;
    Quality: number[];
    lvl: number;
    ShardsRequired: number;
  };
  NewVIPData: {
    ID: number;
    Level: number;
    Exp: number;
    VipGift: string[];
    VipGiftConsume: string[];
    Consumenone: string[];
    Cyclecount: number;
    DailyRewards: string[];
    Privilege: string;
    ShowNum: string;
  };
  NewVIPListData: {
    ID: number;
    Prop: string;
  };
  NewVIPpointData: {
    ID: number;
    Day: number[];
    VIPpointReward: number;
    VIPpoint: number;
  };
  NpcAttributeData: {
    ID: number;
    Attack: number;
    Hp: number;
    Speed: number;
    NPCType: number;
    NPCPose: string;
  };
  PartnerConfigData: {
    ID: number;
    MaxLevel: number;
    MaxShard: number;
    OwnAttribute: string;
    PetAttackSpeed: number;
    PetAttackA: number;
    PetAttackB: number;
    Priority: number;
    Label: number[];
    UnitID: number;
    NextId: number;
  };
  PartyConfigData: {
    ID: number;
    experience: number;
    reward: string;
    boxImage: string;
  };
  PartyRankConfigData: {
    ID: number;
    RankSart: number;
    RankEnd: number;
    Items: string[];
  };
  PopqueueConfigData: {
    ID: number;
    priorityID: number;
    name: string;
  };
  PrivilegeConfigData: {
    ID: number;
    productId: string;
    type: number;
    content: string;
    privilege: string;
    desc: string;
    count: number;
  };
  ProductsBSConfigData: {
    ID: number;
    productId: string;
    count: number[];
  };
  ProductsConfigData: {
    ID: number;
    productId: string;
    cycle_typeId: string;
    actId: number;
    displayName: string;
    price: number;
    us_price: number;
    cycle_count: number;
    proExpireTs: number;
    content: string[];
    desc: string;
    pic: string;
    spineID: string;
    label: string;
    rebate: string;
  };
  ProductsDBConfigData: {
    ID: number;
    productId: string;
    content: string;
  };
  ProficiencyConfigData: {
    ID: number;
    Type: number;
    Name: string;
    Desc: string;
    StageCount: number;
    ShowType: number;
    AttrValues: string;
    Costs: number;
    ParentIds: number[];
    ParentLv: number[];
    serverType: number;
  };
  ProgressChampionConfigData: {
    ID: number;
    ActType: string;
    ActGroup: number;
    ActRound: number;
    Type: number;
    Priority: number;
    Name: string;
    BannerCDN: string;
    Content: string;
    TimeType: number;
    BeginTime: string;
    RunTime: number;
    RestTime: number;
    ButText: string;
    Jump: string;
    Version: string;
    MailID: number;
  };
  ProgressChampionRewardsConfigData: {
    ID: number;
    Ranking: string;
    DanId: number;
    Type: number;
    Items: string;
    BoxIcon: string;
  };
  ProgressChampionSegmentConfigData: {
    ID: number;
    Dan: string;
    playerNum: number;
    UpLevel: number[];
    UnchangedLevel: number[];
    DownLevel: number[];
    Dans: number[];
    RobotNum: number;
    RobotFirstStage: number;
    RobotStageAddTime: number;
    RobotStageBase: number;
    RobotStageFloat: number;
  };
  ProvinceConfigData: {
    ID: number;
    name: string;
    defaultCount: number;
  };
  RankConfigData: {
    ID: number;
    startTs: number;
    duration: number;
    des: string;
    Version: number;
  };
  RecommendLineupConfigData: {
    ID: number;
    Name: string;
    Desc: string;
    GloopId: string;
    Position: string;
    Reward: string;
    Order: number;
  };
  RemainsConfigData: {
    ID: number;
    MainType: number;
    SecondType: number;
    Name: string;
    SkillGroupID: number;
    SkillSkinId: string;
  };
  RemainsDrawData: {
    ID: number;
    Consume: number[];
    CastType: number[];
  };
  RemainsUPData: {
    ID: number;
    MainType: number;
    Consume: number[];
    OwnATK: string;
    OwnHP: string;
  };
  RemainsUnlockData: {
    ID: number;
    UnlockServerOpen: number;
  };
  ResearchConfigData: {
    ID: number;
    Name: string;
    Desc: string;
    StageCount: number;
    AttrType: number;
    AttrName: string;
    ShowType: number;
    AttrValues: number[];
    OreCosts: number[];
    TimeCosts: number[];
    ParentIds: number[];
  };
  ResourceJumpConfigData: {
    ID: number;
    good_id: number;
    desc: string;
    jump_fun: number;
    icon: string;
    jump_desc: string;
    productgroup: string[];
  };
  RobotInfoConfigData: {
    ID: number;
    RegionId: number;
    Fp: number;
    MineDepth: number;
    Props: string[];
    Equips: string[];
    Partners: string[];
    Skills: string[];
    Gloops: string[];
    ArenaGloops: number[];
  };
  RoleSkinData: {
    ID: number;
    roleId: number;
    spineId: number;
    beHitEffectId: string;
    spineSkin: string;
    guildscale: number;
    scale: number;
    color: string;
    dieAnim: string;
    hpbarPosY: number;
    hpnumPosY: number;
    hpbarPosX: number;
    coverScale: number;
    wingOffset: SpecialColumns["RoleSkinData"]["wingOffset"];
    flyAdd: number;
  };
  RoleSpineData: {
    ID: number;
    spineId: number;
    spine: string;
    hitPos: SpecialColumns["RoleSpineData"]["hitPos"];
    attackFirePos: SpecialColumns["RoleSpineData"]["attackFirePos"];
    attackFireMoment: number;
  };
  SeniorMountConfigData: {
    ID: number;
    SeniorMountGroupId: number;
    StarLevel: number;
    UpgradeItem: string;
    isMaxStarLevel: number;
    OwnAttributes: string[];
    Skill: number;
    Type: number;
    SkinId: string;
    OffsetY: number;
    ShadowOffsetY: number;
    ShadowOffsetX: number;
    ShadowWidth: number;
    Scale: number;
    UIOffsetXY: string;
  };
  SeniorWingConfigData: {
    ID: number;
    SeniorMountGroupId: number;
    StarLevel: number;
    UpgradeItem: string;
    isMaxStarLevel: number;
    OwnAttributes: string[];
    Skill: number;
    SkinId: string;
    ShowOffsetX: number;
    ShowOffsetY: number;
    Scale: number;
  };
  ServerLevelRewardData: {
    ID: number;
    serverLevel: number;
    cakeLevel: number;
    reward: string;
    cakeImage: string;
    boxImage: string;
  };
  SevenDaysLoginData: {
    ID: number;
    rewardType: number;
    itemID: number;
    gloopID: number;
    gloopLevel: number;
    count: number;
    unlockDay: number;
    mark: number;
  };
  SevenDaysSignInConfigData: {
    ID: number;
    rewardType: number;
    itemID: number;
    gloopID: number;
    gloopLevel: number;
    count: number;
    ShowContent: string;
    ShowIcon: string;
  };
  SevenTaskConfigData: {
    ID: number;
    itemId: number;
    count: number;
    taskCount: number;
    isBox: number;
    actId: number;
  };
  ShardsRequiredConfigData: {
    ID: number;
    ShardsRequired: number;
  };
  ShareActConfigData: {
    ID: number;
    count: number;
    reward: string;
  };
  ShareConfigData: {
    ID: number;
    Reward: string;
  };
  SkillConfigData: {
    ID: number;
    MaxLevel: number;
    MaxShard: number;
    OwnAttribute: string;
    GroupID: number;
    NextId: number;
    Priority: number;
    Show: number;
  };
  SkillDataConfigData: {
    ID: number;
    GroupID: number;
    SkillName: string;
    TargetType: string;
    CastType: string;
    DamageMode: string;
    DamageType: string;
    Aggression: number;
    BeginCD: number;
    CoolDown: number;
    MinCD: number;
    PrepareTime: number;
    DamageTime: number;
    RangeSpeed: number;
    AttackInterVal: number;
    FireRange: number;
    AreaType: string;
    AreaParam: number;
    TargetMax: number;
    Damage: number;
    ParamDamage: string;
    DamageTimes: number;
    AttackerConditions: string;
    TargetCondition: string;
    AttackActions: string;
    TargetAction: string;
    AttackEndAction: string;
    CloseActions: string;
    SkinId: string;
    CastUnitType: string;
    AttackKind: string;
    SkillInfo: string;
    RangMinTime: number;
    DisposableAnimation: string;
    WhetherTriggerSkill: number;
    DamageUpper: number;
    PetSumDamage: number;
    AddOnDamage: string;
  };
  SkillSkinData: {
    ID: number;
    skillId: string;
    effectId: string;
    actionId: string;
    hitEffId: string;
    firePosBy: string;
    hitPosBy: string;
    hitEarly: number;
    hitShakeId: number;
    shadow: number;
    z: number;
    scaleX: number;
    scaleY: number;
    skills: SpecialColumns["SkillSkinData"]["skills"];
    callRoleId: number;
    FollowScreen: number;
    addSkillSkin: string;
    priorityLevel: number;
  };
  SpecialStoreConfigData: {
    ID: number;
    priority: number;
    activityid: string;
    bannertitle: string;
    desc: string;
    label: string;
    bannerid: number;
    islimit: number;
    condition: SpecialColumns["SpecialStoreConfigData"]["condition"];
  };
  StateDataConfigData: {
    ID: number;
    ShowFlag: number;
    GroupID: number;
    DurationTime: number;
    RoundTime: number;
    StateType: string;
    ImmuneType: string;
    ControlFlags: string;
    OverLapMax: number;
    DeadFlag: number;
    RemoveStateTypes: number;
    ShowParam: string;
    DeadNoClear: number;
    NoClearFlag: number;
    Effects: string;
    RoundActions: string;
    SkinId: string;
    RoundImmediately: number;
  };
  StoreConfigData: {
    ID: number;
    storeID: string;
    labelID: number;
    serverGroup: number[];
    priority: number;
    productId: string;
    condition: string;
    UnlockServerOpen: string;
    popcondition: string;
    cardType: number;
  };
  SubscribeConfigData: {
    ID: number;
    TemplateID: string;
    TimePeriod1: number;
    TimePeriod2: number;
  };
  TaskConfigData: {
    ID: number;
    name: string;
    desc: string;
    todo: string;
    rewards: number[];
    count: number;
    advertising: number;
    poolId: number;
    typeId: string;
    actId: number;
    actChildId: number;
    unlockSystemType: string;
    argument_1: string;
    argument_2: string;
    showDay: number;
    signI18: string;
  };
  TaskPoolConfigData: {
    ID: number;
    nextType: string;
    unitId: number;
    typeId: string;
    argument_1: number;
    argument_6: number;
  };
  TimeLimitConfigData: {
    ID: number;
    priority: number;
    productId: string;
    groupId: number;
    type: number;
    condition: string;
    UnlockServerOpen: number;
    pop: number;
    CD: number;
  };
  TreasureConfigData: {
    ID: number;
    TreasureIcon: string;
    SlotIcon: string;
    TreasureInSlotIcon: string;
    Area: number[];
  };
  TreasureLayerRewardConfigData: {
    ID: number;
    Layer: number;
    Reward: string[];
    boxImage: string;
  };
  TreasurePassRewardConfigData: {
    ID: number;
    Area: number[];
    TreasureID: number[];
    isRotate: number[];
    Reward: string[];
  };
  UltimateAdventurerConfigData: {
    ID: number;
    ActType: string;
    NextID: number;
    StageGroup: number[];
    RewardPre: string;
    DayTaskGroup: number[];
    ActIndex: number;
    RankScoreLimit: number;
  };
  UltimateAdventurerRewardConfigData: {
    ID: number;
    ActId: number;
    Ranking: string;
    Items: string;
  };
  UltimateAdventurerStageConfigData: {
    ID: number;
    StageIndex: number;
    StageType: number;
    StageName: string;
    StagePageName: string;
    StageTime: number;
    ScoreDes: string;
    StageJump: string;
    ScoreEvent: string;
    EventDes: string;
    EventJump: string;
    TargetGroup: number;
    StageStore: number[];
  };
  UnitDataConfigData: {
    ID: number;
    UnitType: string;
    Profession: string;
    FindEnemy: number;
    TargetMode: number;
    AiRaduis: number;
    Skills: string;
    SkinID: number;
    AttackSkinId: string;
    HideBlood: number;
    HpBarType: number;
  };
  UnlockSystemData: {
    ID: number;
    TargetType: string;
    UnlockCondition: string;
    UnlockCondOperator: string;
    UnlockServerOpen: string;
    Desc: string;
  };
  VIPConfigData: {
    ID: number;
    Attribute1: string;
    Attribute2: string;
    Count: number;
  };
  VersionUpdateConfigData: {
    ID: number;
    text: string;
    reward: string;
  };
  WeekBattelPassData: {
    ID: number;
    BpScore: number;
    FreeReward: string[];
    Reward: string[];
  };
  WestJourneyRewardsConfigData: {
    ID: number;
    DNTGName: string;
    DNTGStartID: number;
    DNTGEndID: number;
    DNTGReward: string;
    DNTGATKPower: number;
    DNTGHPPower: number;
    BlopCount: number;
    DNTGATKBuffPower: number;
    DNTGHPBuffPower: number;
    DNTGHPBuffActiveMode: number;
    DNTGHPBuffKind: number[];
    MonkeyKingLevel: number;
    MonkeyKingRating: number;
  };
  WingsAttributeConfigData: {
    ID: number;
    WingsGroupId: number;
    WingsLevel: number;
    DebrisID: number;
    CostCount: number;
    ProgressPeriod: number;
    OwnAttributes: string[];
    SkillID_1: number;
    SkillID_2: number;
    SkillID_3: number;
    SkillLevel_1: number;
    SkillLevel_2: number;
    SkillLevel_3: number;
    spineID: string;
    isHide: number;
  };
  WorldBossOrganizeConfigData: {
    ID: number;
    LevelID: number;
  };
  WorldBossRewardsConfigData: {
    ID: number;
    SelfRank: number;
    GuildRank: number;
    SelfReward_1: string;
    SelfReward_2: string;
    SelfReward_3: string;
    SelfReward_4: string;
    SelfReward_5: string;
    SelfReward_6: string;
    SelfReward_7: string;
    SelfReward_8: string;
    SelfReward_9: string;
    SelfReward_10: string;
    GuildReward_1: string;
    GuildReward_2: string;
    GuildReward_3: string;
    GuildReward_4: string;
    GuildReward_5: string;
    GuildReward_6: string;
    GuildReward_7: string;
    GuildReward_8: string;
    GuildReward_9: string;
    GuildReward_10: string;
  };
  ZonesAttPowerConfigData: {
    ID: number;
    BossATKPower: number;
    BossHPPower: number;
    BossReward: number[];
    GoldATKPower: number;
    GoldHPPower: number;
    GoldReward: number[];
    VillageATKPower: number;
    VillageHPPower: number;
    VillageReward: number[];
    LampATKPower: number;
    LampHPPower: number;
    LampReward: number[];
    WorldBossATKPower: number;
    WorldBossHPPower: number;
  };
  ZonesConfigData: {
    ID: number;
    ZoneType: string;
    ZoneName: string;
    ZoneText: string;
    Ticket: number;
    DailyTimes: number;
    VipPrivilege: string;
    ADSId: number;
    MaxItem: number;
    Order: number;
    MaxLevel: number;
  };
}
