/*
 * Holds the text of the sample show as data: one entry for each cue, in playing order, with
 * English, German, Japanese and Arabic side by side. An entry says who speaks, or that it is a
 * sound, and lineAt in sample-show.ts derives kind, label, id and number from that and from the
 * position. Inserting or removing an entry therefore renumbers all later cues. Long speeches are
 * divided over several consecutive entries with the same role, so a sentence can begin in one cue
 * and end in the next.
 */
import type { ShowLine } from "./make-show-package";

/**
 * Has no field for the kind, because it follows from the other two: a role alone gives dialogue,
 * isSound gives a sound, and neither gives a stage direction. The first entry has the role Jack
 * and becomes dialogue, the third has only texts and becomes a stage direction, and the nineteenth
 * is the first sound. A show shortened with cueCount thus needs at least 3 cues to contain a stage
 * direction and at least 19 to contain all three kinds.
 */
export type SceneLine = {
  /** Speaker of the line. Without one, the line is a stage direction or a sound. */
  readonly role?: string;
  /**
   * Either true or left out; the type does not admit false. It takes precedence over a role when
   * the kind is chosen. No entry sets both, so sounds carry no role label. For QLab such a line
   * becomes an "Accessibility Caption".
   */
  readonly isSound?: true;
  /**
   * Each entry gives en, de, ja and ar, the same languages in the same order as LANGUAGES in
   * sample-show.ts. The four texts of an entry appear for the same cue, so a sentence that is
   * divided must be divided at a matching place in all of them. The object goes into the show
   * description as it is, without a copy: when the scene is repeated, several cues share it, and a
   * test that wants another text should put a new object in its place instead of changing this
   * one.
   */
  readonly texts: ShowLine["texts"];
};

/**
 * Becomes the title in the show description, and from there the name under which the show is
 * stored in the cache. It exists in English only, and the ids of the show do not depend on it, so
 * another title leaves them unchanged.
 */
export const SCENE_TITLE = "The Importance of Being Earnest";

/**
 * The role names are constants, so that every cue of a speaker carries exactly the same label.
 * Unlike the texts, a label has no translations: an output in Japanese or Arabic gets the same
 * English name from the data. Names within the texts are written out in each language and do not
 * follow these constants. This speaker first appears in the fourth entry, so a show needs at least
 * 4 cues to contain all three labels.
 */
const LADY_BRACKNELL = "Lady Bracknell";
/**
 * Speaks the second entry and has no more lines after she goes out in the twenty-third, so a test
 * that needs her label must look in the first part of the scene.
 */
const GWENDOLEN = "Gwendolen";
/**
 * Speaks the first entry, so even a show of a single cue has a role label and reports the
 * roleLabels capability.
 */
const JACK = "Jack";

/**
 * From the first act of Oscar Wilde's comedy of 1895, slightly shortened. It begins with a spoken line, because
 * projections leave out stage directions and the first cue must show something.
 */
export const SCENE: readonly SceneLine[] = [
  {
    role: JACK,
    texts: {
      en: "Gwendolen, will you marry me?",
      de: "Gwendolen, willst du mich heiraten?",
      ja: "グウェンドレン、結婚してくれますか？",
      ar: "غوندولين، هل تتزوجينني؟",
    },
  },
  {
    role: GWENDOLEN,
    texts: {
      en: "Of course I will, darling. How long you have been about it!",
      de: "Natürlich will ich, Liebling. Wie lange du dazu gebraucht hast!",
      ja: "もちろんよ、あなた。ずいぶん待たせたのね！",
      ar: "بالطبع يا حبيبي. كم أطلتَ الأمر!",
    },
  },
  {
    texts: {
      en: "Lady Bracknell enters. Jack is on one knee before Gwendolen.",
      de: "Lady Bracknell tritt ein. Jack kniet vor Gwendolen.",
      ja: "レディ・ブラックネル登場。ジャックはグウェンドレンの前にひざまずいている。",
      ar: "تدخل الليدي براكنيل. جاك جاثٍ على ركبته أمام غوندولين.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "Mr. Worthing! Rise, sir, from this semi-recumbent posture. It is most indecorous.",
      de: "Mr. Worthing! Erheben Sie sich aus dieser halb liegenden Haltung. Sie ist höchst unschicklich.",
      ja: "ワージングさん！ その中途半端な姿勢はおやめなさい。みっともない。",
      ar: "سيد وورذينغ! انهض يا سيدي من هذه الوضعية شبه المستلقية. إنها غير لائقة على الإطلاق.",
    },
  },
  {
    role: GWENDOLEN,
    texts: {
      en: "Mamma! I must beg you to retire. This is no place for you.",
      de: "Mama! Ich muss dich bitten, uns allein zu lassen. Das ist kein Ort für dich.",
      ja: "お母さま！ どうか席を外してください。ここはお母さまのいらっしゃる所ではありません。",
      ar: "أمي! أرجوكِ أن تنسحبي. هذا ليس مكانًا لكِ.",
    },
  },
  {
    role: GWENDOLEN,
    texts: {
      en: "Besides, Mr. Worthing has not quite finished yet.",
      de: "Außerdem ist Mr. Worthing noch nicht ganz fertig.",
      ja: "それに、ワージングさんはまだ終わっていませんの。",
      ar: "ثم إن السيد وورذينغ لم ينتهِ بعد.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "Finished what, may I ask?",
      de: "Fertig womit, wenn ich fragen darf?",
      ja: "終わっていないとは、何がです？",
      ar: "لم ينتهِ من ماذا، إن جاز لي السؤال؟",
    },
  },
  {
    role: GWENDOLEN,
    texts: {
      en: "I am engaged to Mr. Worthing, mamma.",
      de: "Ich bin mit Mr. Worthing verlobt, Mama.",
      ja: "私、ワージングさんと婚約しましたの、お母さま。",
      ar: "لقد خُطبتُ للسيد وورذينغ يا أمي.",
    },
  },
  {
    texts: {
      en: "They rise together.",
      de: "Beide erheben sich.",
      ja: "二人、一緒に立ち上がる。",
      ar: "ينهضان معًا.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "Pardon me, you are not engaged to any one.",
      de: "Verzeihung, du bist mit niemandem verlobt.",
      ja: "失礼ですが、あなたは誰とも婚約などしていません。",
      ar: "عفوًا، أنتِ لستِ مخطوبة لأحد.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "When you do become engaged to some one, I, or your father, should his health permit him, will inform you of the fact.",
      de: "Wenn du dich verlobst, werde ich es dir mitteilen – oder dein Vater, sofern seine Gesundheit es erlaubt.",
      ja: "婚約が決まったら、私か、お体の具合が許せばお父さまが、あなたに知らせます。",
      ar: "حين تُخطبين لأحد، سأُعلمكِ أنا بالأمر، أو والدكِ إن سمحت له صحته.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "An engagement should come on a young girl as a surprise, pleasant or unpleasant, as the case may be.",
      de: "Eine Verlobung sollte ein junges Mädchen überraschen – angenehm oder unangenehm, je nachdem.",
      ja: "婚約とは、若い娘にとって不意の出来事であるべきです。嬉しいにせよ、嬉しくないにせよ。",
      ar: "الخطوبة ينبغي أن تفاجئ الفتاة، مفاجأةً سارّة أو غير سارّة، بحسب الحال.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "It is hardly a matter that she could be allowed to arrange for herself.",
      de: "Das ist kaum eine Angelegenheit, die man ihr selbst überlassen könnte.",
      ja: "本人の勝手に任せておけるようなことではありません。",
      ar: "وليست بالأمر الذي يُسمح لها أن تدبّره بنفسها.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "And now I have a few questions to put to you, Mr. Worthing.",
      de: "Und nun habe ich Ihnen einige Fragen zu stellen, Mr. Worthing.",
      ja: "さて、ワージングさん。あなたに二、三お尋ねしたいことがあります。",
      ar: "والآن لديّ بضعة أسئلة أطرحها عليك يا سيد وورذينغ.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "While I am making these inquiries, you, Gwendolen, will wait for me below in the carriage.",
      de: "Während ich diese Erkundigungen einziehe, wartest du unten in der Kutsche auf mich, Gwendolen.",
      ja: "その間、グウェンドレン、あなたは下の馬車で待っていなさい。",
      ar: "وبينما أُجري هذه الاستفسارات، ستنتظرينني يا غوندولين في العربة في الأسفل.",
    },
  },
  {
    role: GWENDOLEN,
    texts: { en: "Mamma!", de: "Mama!", ja: "お母さま！", ar: "أمي!" },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "In the carriage, Gwendolen!",
      de: "In der Kutsche, Gwendolen!",
      ja: "馬車で、です。グウェンドレン！",
      ar: "في العربة يا غوندولين!",
    },
  },
  {
    texts: {
      en: "Gwendolen goes to the door. She and Jack blow kisses behind Lady Bracknell’s back.",
      de: "Gwendolen geht zur Tür. Sie und Jack werfen sich hinter Lady Bracknells Rücken Kusshände zu.",
      ja: "グウェンドレンは戸口へ。レディ・ブラックネルの背後で、ジャックと投げキスを交わす。",
      ar: "تتجه غوندولين إلى الباب، وتتبادل مع جاك القبلات في الهواء من وراء ظهر الليدي براكنيل.",
    },
  },
  {
    isSound: true,
    texts: {
      en: "Kisses, blown rather loudly",
      de: "Laut schmatzende Kusshände",
      ja: "投げキスの音",
      ar: "أصوات قبلات في الهواء",
    },
  },
  {
    texts: {
      en: "Lady Bracknell looks vaguely about for the noise.",
      de: "Lady Bracknell sieht sich verwundert nach dem Geräusch um.",
      ja: "レディ・ブラックネル、何の音かと辺りを見回す。",
      ar: "تتلفت الليدي براكنيل حولها باحثةً عن مصدر الصوت.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "Gwendolen, the carriage!",
      de: "Gwendolen, die Kutsche!",
      ja: "グウェンドレン、馬車！",
      ar: "غوندولين، العربة!",
    },
  },
  {
    role: GWENDOLEN,
    texts: { en: "Yes, mamma.", de: "Ja, Mama.", ja: "はい、お母さま。", ar: "حاضر يا أمي." },
  },
  {
    texts: {
      en: "Gwendolen goes out, looking back at Jack.",
      de: "Gwendolen geht hinaus und blickt sich nach Jack um.",
      ja: "グウェンドレン、ジャックを振り返りながら退場。",
      ar: "تخرج غوندولين وهي تلتفت إلى جاك.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "You can take a seat, Mr. Worthing.",
      de: "Sie können Platz nehmen, Mr. Worthing.",
      ja: "お掛けになって結構ですよ、ワージングさん。",
      ar: "يمكنك أن تجلس يا سيد وورذينغ.",
    },
  },
  {
    texts: {
      en: "She takes out a note-book and a pencil.",
      de: "Sie holt Notizbuch und Bleistift hervor.",
      ja: "彼女は手帳と鉛筆を取り出す。",
      ar: "تُخرج دفترًا وقلم رصاص.",
    },
  },
  {
    role: JACK,
    texts: {
      en: "Thank you, Lady Bracknell, I prefer standing.",
      de: "Danke, Lady Bracknell, ich stehe lieber.",
      ja: "ありがとうございます。立っている方が楽ですので。",
      ar: "شكرًا لكِ يا ليدي براكنيل، أفضّل الوقوف.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "I feel bound to tell you that you are not down on my list of eligible young men,",
      de: "Ich muss Ihnen sagen, dass Sie nicht auf meiner Liste infrage kommender junger Männer stehen,",
      ja: "申し上げておきますが、あなたは私の花婿候補の名簿には載っていません。",
      ar: "من واجبي أن أخبرك أن اسمك ليس في قائمتي للشبان الصالحين للزواج،",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "although I have the same list as the dear Duchess of Bolton has. We work together, in fact.",
      de: "obwohl ich dieselbe Liste habe wie die liebe Herzogin von Bolton. Wir arbeiten nämlich zusammen.",
      ja: "ボルトン公爵夫人とまったく同じ名簿なのですけれどね。実は共同で作っているのです。",
      ar: "مع أنها القائمة نفسها التي لدى عزيزتي دوقة بولتون. فنحن نعمل معًا في الواقع.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "However, I am quite ready to enter your name, should your answers be what a really affectionate mother requires.",
      de: "Ich trage Sie aber gern ein, sollten Ihre Antworten einer wahrhaft liebevollen Mutter genügen.",
      ja: "ですが、お答えが愛情深い母親を満足させるものなら、喜んで書き加えましょう。",
      ar: "ومع ذلك فأنا مستعدة لإضافة اسمك، إن كانت إجاباتك ترضي أمًّا محبّة حقًا.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: { en: "Do you smoke?", de: "Rauchen Sie?", ja: "煙草はお吸いになる？", ar: "هل تدخّن؟" },
  },
  {
    role: JACK,
    texts: {
      en: "Well, yes, I must admit I smoke.",
      de: "Nun ja, ich muss gestehen, ich rauche.",
      ja: "ええ、まあ、実を言いますと吸います。",
      ar: "حسنًا، نعم، أعترف بأنني أدخّن.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "I am glad to hear it. A man should always have an occupation of some kind.",
      de: "Das freut mich. Ein Mann sollte immer irgendeine Beschäftigung haben.",
      ja: "それは結構。男たるもの、何かしら仕事を持つべきです。",
      ar: "يسرّني سماع ذلك. على الرجل أن يكون له دائمًا عمل ما.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "There are far too many idle men in London as it is. How old are you?",
      de: "Es gibt in London ohnehin viel zu viele Müßiggänger. Wie alt sind Sie?",
      ja: "ただでさえ、ロンドンには暇な男が多すぎます。お年は？",
      ar: "في لندن ما يكفي ويزيد من الرجال العاطلين. كم عمرك؟",
    },
  },
  {
    role: JACK,
    texts: { en: "Twenty-nine.", de: "Neunundzwanzig.", ja: "二十九です。", ar: "تسعة وعشرون." },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "A very good age to be married at.",
      de: "Ein sehr gutes Alter zum Heiraten.",
      ja: "結婚にはちょうどよい年齢です。",
      ar: "سنٌّ مناسبة جدًا للزواج.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "I have always been of opinion that a man who desires to get married should know either everything or nothing.",
      de: "Ich war immer der Meinung, ein Mann, der heiraten will, sollte entweder alles wissen oder nichts.",
      ja: "かねがね思うのですが、結婚を望む男は、すべてを知っているか、何も知らないかであるべきです。",
      ar: "لطالما رأيت أن الرجل الراغب في الزواج ينبغي أن يعرف كل شيء أو لا شيء.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "Which do you know?",
      de: "Was trifft auf Sie zu?",
      ja: "あなたはどちら？",
      ar: "فأيّهما تعرف أنت؟",
    },
  },
  {
    texts: { en: "Jack hesitates.", de: "Jack zögert.", ja: "ジャック、ためらう。", ar: "يتردد جاك." },
  },
  {
    role: JACK,
    texts: {
      en: "I know nothing, Lady Bracknell.",
      de: "Ich weiß nichts, Lady Bracknell.",
      ja: "何も存じません、レディ・ブラックネル。",
      ar: "لا أعرف شيئًا يا ليدي براكنيل.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "I am pleased to hear it. I do not approve of anything that tampers with natural ignorance.",
      de: "Das höre ich gern. Ich missbillige alles, was sich an der natürlichen Unwissenheit vergreift.",
      ja: "それは何より。生まれつきの無知を損なうものは、私は一切認めません。",
      ar: "يسعدني سماع ذلك. فأنا لا أوافق على أي شيء يعبث بالجهل الطبيعي.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "Ignorance is like a delicate exotic fruit; touch it and the bloom is gone.",
      de: "Unwissenheit ist wie eine zarte exotische Frucht: Kaum berührt, ist der Schmelz dahin.",
      ja: "無知とは、繊細な異国の果物のようなもの。触れたとたん、みずみずしさは失われます。",
      ar: "الجهل مثل فاكهة غريبة رقيقة، ما إن تلمسها حتى يذهب رونقها.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "The whole theory of modern education is radically unsound.",
      de: "Die ganze Theorie der modernen Erziehung ist von Grund auf verfehlt.",
      ja: "近代教育の理論は、根本から間違っています。",
      ar: "نظرية التعليم الحديث برمّتها فاسدة من أساسها.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "Fortunately in England, at any rate, education produces no effect whatsoever.",
      de: "Zum Glück bleibt sie wenigstens in England ohne jede Wirkung.",
      ja: "幸い、少なくとも英国では、教育は何の効果も上げていません。",
      ar: "ولحسن الحظ، فالتعليم في إنجلترا على الأقل لا يُحدث أي أثر يُذكر.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "If it did, it would prove a serious danger to the upper classes,",
      de: "Sonst wäre sie eine ernste Gefahr für die Oberschicht",
      ja: "もし効果があれば、上流階級にとって重大な脅威となり、",
      ar: "ولو فعل لشكّل خطرًا جسيمًا على الطبقات العليا،",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "and probably lead to acts of violence in Grosvenor Square.",
      de: "und führte wohl zu Gewalttaten am Grosvenor Square.",
      ja: "グローヴナー・スクエアで暴力沙汰が起きかねません。",
      ar: "ولأدّى على الأرجح إلى أعمال عنف في ميدان غروفنر.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: { en: "What is your income?", de: "Wie hoch ist Ihr Einkommen?", ja: "収入は？", ar: "ما دخلك؟" },
  },
  {
    role: JACK,
    texts: {
      en: "Between seven and eight thousand a year.",
      de: "Sieben- bis achttausend Pfund im Jahr.",
      ja: "年に七、八千ポンドです。",
      ar: "بين سبعة آلاف وثمانية آلاف جنيه في السنة.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "In land, or in investments?",
      de: "Aus Grundbesitz oder aus Kapitalanlagen?",
      ja: "土地から？ それとも投資から？",
      ar: "من الأراضي أم من الاستثمارات؟",
    },
  },
  {
    role: JACK,
    texts: {
      en: "In investments, chiefly.",
      de: "Hauptsächlich aus Kapitalanlagen.",
      ja: "主に投資です。",
      ar: "من الاستثمارات في الغالب.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "That is satisfactory. Land has ceased to be either a profit or a pleasure.",
      de: "Das ist zufriedenstellend. Grundbesitz ist weder ein Gewinn mehr noch ein Vergnügen.",
      ja: "結構です。土地はもはや、利益にも楽しみにもなりません。",
      ar: "هذا مُرضٍ. فالأراضي لم تعد مصدر ربح ولا متعة.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "It gives one position, and prevents one from keeping it up. That’s all that can be said about land.",
      de: "Er verleiht einem Rang und hindert einen daran, ihn zu wahren. Mehr ist dazu nicht zu sagen.",
      ja: "地位は与えてくれますが、それを保つ邪魔をする。土地について言えるのはそれだけです。",
      ar: "إنها تمنح المرء مكانة، ثم تمنعه من الحفاظ عليها. هذا كل ما يُقال عن الأراضي.",
    },
  },
  {
    role: JACK,
    texts: {
      en: "I have a country house with some land attached to it, about fifteen hundred acres, I believe;",
      de: "Ich habe ein Landhaus mit etwas Land dabei, rund sechshundert Hektar, glaube ich,",
      ja: "田舎に屋敷がありまして、土地も少々。千五百エーカーほどでしょうか。",
      ar: "لديّ منزل ريفي تتبعه بعض الأراضي، نحو ألف وخمسمئة فدان على ما أظن،",
    },
  },
  {
    role: JACK,
    texts: {
      en: "but as far as I can make out, the poachers are the only people who make anything out of it.",
      de: "aber soweit ich sehe, verdienen daran nur die Wilderer.",
      ja: "ですが、そこから儲けているのは、どうやら密猟者だけのようです。",
      ar: "لكن الصيادين المتسللين، فيما يبدو لي، هم وحدهم من يكسب منها شيئًا.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "A country house! How many bedrooms? Well, that point can be cleared up afterwards.",
      de: "Ein Landhaus! Wie viele Schlafzimmer? Nun, das lässt sich später klären.",
      ja: "田舎の屋敷！ 寝室はいくつ？ まあ、それは後で伺いましょう。",
      ar: "منزل ريفي! كم غرفة نوم فيه؟ حسنًا، يمكن توضيح هذه النقطة لاحقًا.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "You have a town house, I hope?",
      de: "Sie haben hoffentlich auch ein Stadthaus?",
      ja: "街にもお屋敷はあるのでしょうね？",
      ar: "آمل أن لديك منزلًا في المدينة؟",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "A girl with a simple, unspoiled nature, like Gwendolen, could hardly be expected to reside in the country.",
      de: "Einem schlichten, unverdorbenen Mädchen wie Gwendolen ist das Landleben kaum zuzumuten.",
      ja: "グウェンドレンのような素朴で純真な娘に、田舎暮らしをさせるわけにはいきません。",
      ar: "ففتاة بسيطة نقيّة الطبع مثل غوندولين لا يُنتظر منها أن تقيم في الريف.",
    },
  },
  {
    role: JACK,
    texts: {
      en: "Well, I own a house in Belgrave Square, but it is let by the year to Lady Bloxham.",
      de: "Mir gehört ein Haus am Belgrave Square, aber es ist an Lady Bloxham vermietet.",
      ja: "ベルグレーヴ・スクエアに一軒ありますが、レディ・ブロクサムに貸しています。",
      ar: "أملك منزلًا في ميدان بلغريف، لكنه مؤجَّر سنويًا لليدي بلوكسهام.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "Lady Bloxham? I don’t know her.",
      de: "Lady Bloxham? Kenne ich nicht.",
      ja: "レディ・ブロクサム？ 存じませんね。",
      ar: "الليدي بلوكسهام؟ لا أعرفها.",
    },
  },
  {
    role: JACK,
    texts: {
      en: "Oh, she goes about very little. She is a lady considerably advanced in years.",
      de: "Oh, sie geht sehr wenig aus. Sie ist eine Dame in recht vorgerücktem Alter.",
      ja: "めったに外出なさいませんので。かなりお年を召したご婦人です。",
      ar: "إنها قلّما تخرج. فهي سيدة متقدمة جدًا في السن.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "Ah, nowadays that is no guarantee of respectability of character.",
      de: "Ach, heutzutage ist das keine Garantie mehr für einen ehrbaren Charakter.",
      ja: "まあ。今どき、それは品行の保証にはなりません。",
      ar: "آه، لم يعد ذلك في أيامنا ضمانًا لحسن السيرة.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "What number in Belgrave Square?",
      de: "Welche Nummer am Belgrave Square?",
      ja: "ベルグレーヴ・スクエアの何番地？",
      ar: "أي رقم في ميدان بلغريف؟",
    },
  },
  {
    role: JACK,
    texts: { en: "149.", de: "149.", ja: "149番地です。", ar: "149." },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "The unfashionable side. I thought there was something. However, that could easily be altered.",
      de: "Die unmodische Seite. Ich wusste doch, da war etwas. Das ließe sich allerdings leicht ändern.",
      ja: "流行らない側ですね。何かあると思いました。でも、それは簡単に変えられます。",
      ar: "الجانب البعيد عن الموضة. كنت أشعر بأن هناك خطبًا ما. لكن من السهل تغيير ذلك.",
    },
  },
  {
    role: JACK,
    texts: {
      en: "Do you mean the fashion, or the side?",
      de: "Meinen Sie die Mode oder die Seite?",
      ja: "流行をですか、それとも側をですか？",
      ar: "أتقصدين الموضة أم الجانب؟",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "Both, if necessary, I presume. What are your politics?",
      de: "Beides, wenn nötig. Wo stehen Sie politisch?",
      ja: "必要なら両方です。政治的なお立場は？",
      ar: "كليهما إن لزم الأمر. ما ميولك السياسية؟",
    },
  },
  {
    role: JACK,
    texts: {
      en: "Well, I am afraid I really have none. I am a Liberal Unionist.",
      de: "Ich fürchte, nirgends. Ich bin Liberaler Unionist.",
      ja: "あいにく、特にありません。自由統一党員です。",
      ar: "أخشى أن لا ميول لي حقًا. أنا من الاتحاديين الليبراليين.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "Oh, they count as Tories. They dine with us. Or come in the evening, at any rate.",
      de: "Ach, die zählen als Tories. Sie speisen bei uns. Oder kommen jedenfalls nach dem Essen.",
      ja: "ああ、それなら保守党も同然です。うちの晩餐にも来ます。少なくとも食後には。",
      ar: "أوه، هؤلاء يُحسبون على المحافظين. إنهم يتعشّون عندنا، أو يأتون في السهرة على أي حال.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "Now to minor matters. Are your parents living?",
      de: "Nun zu Nebensächlichem. Leben Ihre Eltern noch?",
      ja: "では、些細なことを。ご両親はご健在？",
      ar: "ننتقل الآن إلى الأمور الثانوية. هل والداك على قيد الحياة؟",
    },
  },
  {
    role: JACK,
    texts: {
      en: "I have lost both my parents.",
      de: "Ich habe beide Eltern verloren.",
      ja: "両親とも失いました。",
      ar: "لقد فقدتُ والديّ كليهما.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "To lose one parent, Mr. Worthing, may be regarded as a misfortune;",
      de: "Einen Elternteil zu verlieren, Mr. Worthing, mag man als Unglück ansehen;",
      ja: "片親を失うのは、ワージングさん、不運とも言えましょう。",
      ar: "فقدان أحد الوالدين يا سيد وورذينغ قد يُعدّ مصيبة،",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "to lose both looks like carelessness.",
      de: "beide zu verlieren sieht nach Nachlässigkeit aus.",
      ja: "両方となると、不注意に見えます。",
      ar: "أما فقدان كليهما فيبدو إهمالًا.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "Who was your father? He was evidently a man of some wealth.",
      de: "Wer war Ihr Vater? Offenbar ein recht vermögender Mann.",
      ja: "お父さまはどなた？ 相当な資産家だったようですね。",
      ar: "من كان والدك؟ من الواضح أنه كان على قدر من الثراء.",
    },
  },
  {
    role: JACK,
    texts: {
      en: "I am afraid I really don’t know.",
      de: "Das weiß ich leider wirklich nicht.",
      ja: "それが、本当に分からないのです。",
      ar: "أخشى أنني لا أعرف حقًا.",
    },
  },
  {
    role: JACK,
    texts: {
      en: "I said I had lost my parents. It would be nearer the truth to say that my parents seem to have lost me.",
      de: "Ich sagte, ich hätte meine Eltern verloren. Richtiger wäre: Meine Eltern haben wohl mich verloren.",
      ja: "両親を失ったと言いましたが、むしろ両親の方が私を失くしたようなのです。",
      ar: "قلتُ إنني فقدتُ والديّ، والأقرب إلى الحقيقة أن والديّ هما من فقداني على ما يبدو.",
    },
  },
  {
    role: JACK,
    texts: {
      en: "I don’t actually know who I am by birth. I was… well, I was found.",
      de: "Ich weiß eigentlich nicht, wer ich von Geburt bin. Ich wurde … nun, ich wurde gefunden.",
      ja: "自分が誰の子なのか知りません。私は……その、拾われたのです。",
      ar: "لا أعرف في الواقع من أكون بالولادة. لقد… حسنًا، لقد عُثر عليّ.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: { en: "Found!", de: "Gefunden!", ja: "拾われた！", ar: "عُثر عليك!" },
  },
  {
    role: JACK,
    texts: {
      en: "The late Mr. Thomas Cardew, an old gentleman of a very charitable and kindly disposition, found me,",
      de: "Der verstorbene Mr. Thomas Cardew, ein alter Herr von sehr gütigem Wesen, fand mich",
      ja: "故トーマス・カーデュー氏という、慈悲深く親切な老紳士が私を見つけ、",
      ar: "عثر عليّ الراحل السيد توماس كاردو، وهو شيخ محسن طيب القلب،",
    },
  },
  {
    role: JACK,
    texts: {
      en: "and gave me the name of Worthing, because he happened to have a first-class ticket for Worthing in his pocket.",
      de: "und nannte mich Worthing, weil er gerade eine Fahrkarte erster Klasse nach Worthing in der Tasche hatte.",
      ja: "ワージングと名付けました。ちょうどワージング行きの一等切符を持っていたからです。",
      ar: "وسمّاني وورذينغ، لأنه صادف أن كانت في جيبه تذكرة درجة أولى إلى وورذينغ.",
    },
  },
  {
    role: JACK,
    texts: {
      en: "Worthing is a place in Sussex. It is a seaside resort.",
      de: "Worthing liegt in Sussex. Es ist ein Seebad.",
      ja: "ワージングはサセックスにある、海辺の保養地です。",
      ar: "وورذينغ بلدة في ساسكس، وهي منتجع على البحر.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "Where did the charitable gentleman who had a first-class ticket for this seaside resort find you?",
      de: "Wo hat Sie der gütige Herr mit der Fahrkarte erster Klasse für dieses Seebad gefunden?",
      ja: "その保養地行きの一等切符を持った慈悲深い紳士は、どこであなたを見つけたのです？",
      ar: "وأين عثر عليك هذا السيد المحسن صاحب تذكرة الدرجة الأولى إلى هذا المنتجع؟",
    },
  },
  {
    role: JACK,
    texts: {
      en: "In a hand-bag.",
      de: "In einer Handtasche.",
      ja: "手提げかばんの中です。",
      ar: "في حقيبة يد.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: { en: "A hand-bag?", de: "In einer Handtasche?", ja: "手提げかばん？", ar: "حقيبة يد؟" },
  },
  {
    role: JACK,
    texts: {
      en: "Yes, Lady Bracknell. A somewhat large, black leather hand-bag, with handles to it.",
      de: "Ja, Lady Bracknell. Eine ziemlich große Handtasche aus schwarzem Leder, mit Henkeln.",
      ja: "はい、レディ・ブラックネル。やや大きめの、黒い革の、持ち手の付いたものです。",
      ar: "نعم يا ليدي براكنيل. حقيبة يد كبيرة بعض الشيء، من الجلد الأسود، ولها مقبضان.",
    },
  },
  {
    role: JACK,
    texts: {
      en: "An ordinary hand-bag in fact.",
      de: "Eine ganz gewöhnliche Handtasche eben.",
      ja: "つまり、ごく普通の手提げかばんです。",
      ar: "حقيبة يد عادية في الواقع.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "In what locality did this Mr. James, or Thomas, Cardew come across this ordinary hand-bag?",
      de: "An welchem Ort stieß dieser Mr. James oder Thomas Cardew auf diese gewöhnliche Handtasche?",
      ja: "そのジェイムズだかトーマスだかのカーデュー氏は、どこでその普通のかばんに出会ったのです？",
      ar: "وفي أي موضع صادف هذا السيد جيمس، أو توماس، كاردو حقيبة اليد العادية هذه؟",
    },
  },
  {
    role: JACK,
    texts: {
      en: "In the cloak-room at Victoria Station. It was given to him in mistake for his own.",
      de: "In der Gepäckaufbewahrung am Bahnhof Victoria. Man gab sie ihm versehentlich statt der eigenen.",
      ja: "ヴィクトリア駅の手荷物預かり所です。自分の荷物と間違えて渡されたのです。",
      ar: "في غرفة الأمانات بمحطة فيكتوريا. أُعطيت له خطأً بدلًا من حقيبته.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "The cloak-room at Victoria Station?",
      de: "In der Gepäckaufbewahrung am Bahnhof Victoria?",
      ja: "ヴィクトリア駅の手荷物預かり所？",
      ar: "غرفة الأمانات بمحطة فيكتوريا؟",
    },
  },
  {
    role: JACK,
    texts: {
      en: "Yes. The Brighton line.",
      de: "Ja. Die Strecke nach Brighton.",
      ja: "ええ。ブライトン線の。",
      ar: "نعم. خط برايتون.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "The line is immaterial.",
      de: "Die Strecke ist unerheblich.",
      ja: "路線などどうでもよろしい。",
      ar: "الخط لا يهم.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "Mr. Worthing, I confess I feel somewhat bewildered by what you have just told me.",
      de: "Mr. Worthing, ich gestehe, was Sie mir da erzählen, verwirrt mich einigermaßen.",
      ja: "ワージングさん、正直なところ、今のお話にはいささか当惑しています。",
      ar: "سيد وورذينغ، أعترف بأن ما أخبرتني به للتو يحيّرني بعض الشيء.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "To be born, or at any rate bred, in a hand-bag, whether it had handles or not,",
      de: "In einer Handtasche geboren oder jedenfalls aufgezogen zu werden, ob mit Henkeln oder ohne,",
      ja: "かばんの中で生まれた、いえ育ったというのは、持ち手があろうとなかろうと、",
      ar: "أن يولد المرء، أو يتربّى على أي حال، في حقيبة يد، سواء أكان لها مقبضان أم لا،",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "seems to me to display a contempt for the ordinary decencies of family life",
      de: "zeugt in meinen Augen von einer Verachtung für den einfachsten Anstand des Familienlebens,",
      ja: "家庭生活の良識を軽んじるものであり、",
      ar: "يبدو لي ازدراءً لأبسط آداب الحياة العائلية،",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "that reminds one of the worst excesses of the French Revolution.",
      de: "die an die schlimmsten Auswüchse der Französischen Revolution erinnert.",
      ja: "フランス革命の最悪の暴挙を思わせます。",
      ar: "يذكّر بأسوأ تجاوزات الثورة الفرنسية.",
    },
  },
  {
    role: JACK,
    texts: {
      en: "May I ask you then what you would advise me to do?",
      de: "Darf ich fragen, was Sie mir dann raten würden?",
      ja: "では、どうすればよいとおっしゃるのですか？",
      ar: "أتسمحين لي إذن أن أسألك بماذا تنصحينني؟",
    },
  },
  {
    role: JACK,
    texts: {
      en: "I need hardly say I would do anything in the world to ensure Gwendolen’s happiness.",
      de: "Ich würde selbstverständlich alles tun, um Gwendolen glücklich zu machen.",
      ja: "グウェンドレンの幸せのためなら、もちろん何でもいたします。",
      ar: "لا حاجة بي إلى القول إنني مستعد لفعل أي شيء في سبيل سعادة غوندولين.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "I would strongly advise you, Mr. Worthing, to try and acquire some relations as soon as possible,",
      de: "Ich rate Ihnen dringend, Mr. Worthing, sich so bald wie möglich ein paar Verwandte zuzulegen",
      ja: "ワージングさん、できるだけ早く親戚を手に入れることを強くお勧めします。",
      ar: "أنصحك بشدة يا سيد وورذينغ أن تسعى إلى اقتناء بعض الأقارب في أقرب وقت،",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "and to make a definite effort to produce at any rate one parent, of either sex, before the season is quite over.",
      de: "und noch vor Ende der Saison wenigstens einen Elternteil vorzuweisen, gleich welchen Geschlechts.",
      ja: "そして社交シーズンが終わる前に、父でも母でも、せめて片親は用意なさることです。",
      ar: "وأن تبذل جهدًا جادًّا لإحضار أحد الوالدين على الأقل، أبًا كان أو أمًّا، قبل انتهاء الموسم.",
    },
  },
  {
    role: JACK,
    texts: {
      en: "Well, I don’t see how I could possibly manage to do that.",
      de: "Ich wüsste wirklich nicht, wie ich das anstellen sollte.",
      ja: "それは、どう考えても無理です。",
      ar: "لا أرى كيف يمكنني تدبير ذلك.",
    },
  },
  {
    role: JACK,
    texts: {
      en: "I can produce the hand-bag at any moment. It is in my dressing-room at home.",
      de: "Die Handtasche kann ich jederzeit vorweisen. Sie steht zu Hause in meinem Ankleidezimmer.",
      ja: "かばんなら、いつでもお見せできます。家の化粧室にありますから。",
      ar: "أستطيع إحضار حقيبة اليد في أي لحظة. إنها في غرفة ملابسي في المنزل.",
    },
  },
  {
    role: JACK,
    texts: {
      en: "I really think that should satisfy you, Lady Bracknell.",
      de: "Ich finde wirklich, das sollte Ihnen genügen, Lady Bracknell.",
      ja: "それでご満足いただけるかと思うのですが、レディ・ブラックネル。",
      ar: "أظن حقًا أن ذلك ينبغي أن يرضيكِ يا ليدي براكنيل.",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "Me, sir! What has it to do with me?",
      de: "Mir, mein Herr? Was habe ich damit zu tun?",
      ja: "私が！ 私に何の関係があるのです？",
      ar: "يرضيني أنا يا سيدي! وما شأني أنا بذلك؟",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "You can hardly imagine that I and Lord Bracknell would dream of allowing our only daughter",
      de: "Sie glauben doch nicht, dass Lord Bracknell und ich im Traum daran dächten, unsere einzige Tochter,",
      ja: "まさか、ブラックネル卿と私がたった一人の娘を、",
      ar: "لا يمكنك أن تتصور أننا، اللورد براكنيل وأنا، قد نحلم بالسماح لابنتنا الوحيدة،",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "– a girl brought up with the utmost care –",
      de: "ein mit größter Sorgfalt erzogenes Mädchen,",
      ja: "細心の注意を払って育てた娘を、",
      ar: "وهي فتاة رُبّيت بأقصى عناية،",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "to marry into a cloak-room, and form an alliance with a parcel?",
      de: "in eine Gepäckaufbewahrung einheiraten und eine Verbindung mit einem Paket eingehen zu lassen?",
      ja: "手荷物預かり所に嫁がせ、小包と縁組みさせるなどとお思いですか？",
      ar: "بأن تتزوج من غرفة أمانات وتصاهر طردًا؟",
    },
  },
  {
    role: LADY_BRACKNELL,
    texts: {
      en: "Good morning, Mr. Worthing!",
      de: "Guten Tag, Mr. Worthing!",
      ja: "ごきげんよう、ワージングさん！",
      ar: "طاب يومك يا سيد وورذينغ!",
    },
  },
  {
    texts: {
      en: "Lady Bracknell sweeps out in majestic indignation.",
      de: "Lady Bracknell rauscht in majestätischer Entrüstung hinaus.",
      ja: "レディ・ブラックネル、威厳たっぷりに憤然と退場。",
      ar: "تخرج الليدي براكنيل في سخط مهيب.",
    },
  },
  {
    isSound: true,
    texts: {
      en: "Door slams",
      de: "Eine Tür knallt",
      ja: "ドアが激しく閉まる音",
      ar: "باب يُصفَق بقوة",
    },
  },
  {
    role: JACK,
    texts: { en: "Good morning!", de: "Guten Tag!", ja: "ごきげんよう！", ar: "طاب يومكِ!" },
  },
  {
    isSound: true,
    texts: {
      en: "Piano next door: the Wedding March",
      de: "Klavier nebenan: der Hochzeitsmarsch",
      ja: "隣室のピアノ：結婚行進曲",
      ar: "بيانو في الغرفة المجاورة: موسيقى الزفاف",
    },
  },
  {
    role: JACK,
    texts: {
      en: "For goodness’ sake don’t play that ghastly tune, Algy! How idiotic you are!",
      de: "Um Himmels willen, Algy, spiel nicht diese grässliche Melodie! Was bist du für ein Idiot!",
      ja: "頼むからその忌まわしい曲はやめてくれ、アルジー！ なんて馬鹿なんだ！",
      ar: "بحق السماء، لا تعزف هذا اللحن الفظيع يا ألجي! يا لك من أحمق!",
    },
  },
];
