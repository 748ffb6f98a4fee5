/*
 * Lists advice hints in rows and leads from a tapped row to a talk, a choice of course hints or an
 * offer to mount a part. OnInitializeEnd takes the hints from the scene's arguments and fills the
 * rows. A tap plays the dialog out and hands over to one of the three, which use ComeBack to play
 * it in again. Mounting a part removes hints from the list, so the rows are filled anew.
 * DisplayAdviceTalk is static and works without the dialog.
 */
using System.Collections;
using System.Globalization;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>What the mechanics have to say after a race: each hint is a short talk and a page to read.</summary>
[SceneBehaviour]
public sealed class RaceAdvideDialog : Component
{
    /// <summary>
    /// The TYPE_ values are compared with a hint's type, IMAGE_TYPE_BEGINNER with its imageType:
    /// the two 2s have nothing to do with each other.
    /// </summary>
    private const int TYPE_USER_LEVEL = 1,
        TYPE_ADVICE_TRIGGER = 2,
        TYPE_COURSE_ATTRIBUTE = 3,
        TYPE_TO_WIN_RACE = 4,
        IMAGE_TYPE_BEGINNER = 2,
        PART_IS_IN = 34;
    private const string kAnim_DialogIn = "CM_Dialog_In",
        kAnim_DialogOut = "CM_Dialog_Out",
        kTitle_CourseAttribute = "TEXT_ID_RACE_RESULT_ADVICE_03_ADV",
        BADGE = "CM_AdviceBadge";

    /// <summary>A row's first child holds the picture and, below it, the title; its second one the badge.</summary>
    [SceneData]
    private RectTransform[] m_parent_advice_hints_tips_url_list = [];

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private GameObject m_toggle_check_auto_open = null!;

    private SceneObject m_scene_object = null!;
    private List<RaceResultAdviceHintsTipsUrl> m_race_result_advice_hints_tips_url_list = [];

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] args)
    {
        m_scene_object = scene_obj;
        // Other arguments leave an empty list, which hides all rows. The list is not copied here,
        // so hints removed by Mount are gone from the one in the arguments too.
        m_race_result_advice_hints_tips_url_list =
            args.Length is 1 or 2 && args[0] is List<RaceResultAdviceHintsTipsUrl> given ? given : [];
        // The mark stands for no automatic opening, hence the negation here and in
        // OnClickedClosed, which stores the choice.
        m_toggle_check_auto_open.SetActive(!RaceUtility.IsAutoAdviceDialog());
        ShowRows();
        DialogRoot.ComeIn(m_animator); // with the pictures of its rows
    }

    private void ShowRows()
    {
        List<RaceResultAdviceHintsTipsUrl> shown = Shown(m_race_result_advice_hints_tips_url_list);
        // Rows without a hint are hidden; hints beyond the last row are not shown.
        for (int i = 0; i < m_parent_advice_hints_tips_url_list.Length; i++)
        {
            m_parent_advice_hints_tips_url_list[i].GameObject.SetActive(i < shown.Count);
            if (i < shown.Count)
                FillRow(m_parent_advice_hints_tips_url_list[i], shown[i]);
        }
    }

    /// <summary>All hints about the course share one row.</summary>
    internal static List<RaceResultAdviceHintsTipsUrl> Shown(List<RaceResultAdviceHintsTipsUrl> hints)
    {
        // Types 1, 3, 2, 3 leave 1, 3, 2: the shared row stands where the first course hint was.
        // Without one the index is -1 and all hints pass.
        int first = hints.FindIndex(static hint => hint.type == TYPE_COURSE_ATTRIBUTE);
        return [.. hints.Where((hint, i) => hint.type != TYPE_COURSE_ATTRIBUTE || i == first)];
    }

    private static void FillRow(RectTransform row, RaceResultAdviceHintsTipsUrl hint)
    {
        Image? picture = row.GetChild(0).GameObject.GetComponentInChildren<Image>(includeInactive: true);
        // Only a single part shows its own icon; a build is more than one item and takes the
        // hint's picture.
        if (hint.partsAdvice is { } part && !IsBuild(part))
            ItemSprites.LoadIcon(picture, part.itemId, IconSpriteType.Middle);
        else
            ItemSprites.LoadCommon(picture, hint.imageId);
        if (row.GetChild(0).GameObject.GetComponentInChildren<Label>(includeInactive: true) is { } title)
            title.Text = TitleOf(hint);
        if (row.GetChild(1).GameObject.GetComponentInChildren<Image>(includeInactive: true) is not { } badge)
            return;
        badge.GameObject.SetActive(hint.imageType == IMAGE_TYPE_BEGINNER);
        if (hint.imageType == IMAGE_TYPE_BEGINNER)
            ItemSprites.LoadCommon(badge, BADGE);
    }

    private static string TitleOf(RaceResultAdviceHintsTipsUrl hint) =>
        hint.type == TYPE_COURSE_ATTRIBUTE ? TextTable.GetText(kTitle_CourseAttribute)
        : hint.partsAdvice is { } part
            ? TextTable.GetText(
                hint.titleTextId,
                IsBuild(part) ? part.machinePartsSettingList.Count : ItemLookup.NameOf(part.itemId),
                Seconds(part.gainMsec)
            )
        : TextTable.GetText(hint.titleTextId, Seconds(hint.startMsec));

    /// <summary>
    /// Two settings or more make a build; one, or none, counts as a single part.
    /// </summary>
    private static bool IsBuild(RacePartsAdvice part) => part.machinePartsSettingList.Count > 1;

    /// <summary>
    /// At least one decimal and at most two: 1500 gives 1.5, 250 gives 0.25 and 2000 gives 2.0.
    /// </summary>
    private static string Seconds(int msec) => (msec / 1000f).ToString("0.0#", CultureInfo.InvariantCulture);

    public void OnClickedToggle() => m_toggle_check_auto_open.SetActive(!m_toggle_check_auto_open.ActiveSelf);

    /// <summary>
    /// Does nothing for an index outside the shown hints: as an unsigned number a negative one is
    /// huge, so one comparison refuses both ends.
    /// </summary>
    public void OnClickedAdviceHintsTipsUrl(int index)
    {
        // Rows show fewer hints than there are: back to the one that was tapped.
        if (Shown(m_race_result_advice_hints_tips_url_list) is not { } shown || (uint)index >= (uint)shown.Count)
            return;
        RaceResultAdviceHintsTipsUrl hint = shown[index];
        PlayThen(kAnim_DialogOut, () =>
        {
            if (hint.type == TYPE_COURSE_ATTRIBUTE)
                ChooseCourseHint();
            else if (hint.partsAdvice is { } part)
                OfferPart(part);
            else
                DisplayAdviceTalk(m_scene_object, hint, ComeBack);
        });
    }

    private void ChooseCourseHint()
    {
        // The chosen index points into this list, so it must keep the order in which the titles
        // are offered.
        List<RaceResultAdviceHintsTipsUrl> hints = m_race_result_advice_hints_tips_url_list.FindAll(static hint =>
            hint.type == TYPE_COURSE_ATTRIBUTE
        );
        if (hints is [var only])
        {
            DisplayAdviceTalk(m_scene_object, only, ComeBack);
            return;
        }
        // A null result is taken to mean that no callback will follow, so the dialog, which has
        // already gone out, is brought back here.
        if (
            MessageBox.Choose(
                TextTable.GetText(kTitle_CourseAttribute),
                [.. hints.Select(static hint => hint.titleTextId)],
                chosen => DisplayAdviceTalk(m_scene_object, hints[chosen], ComeBack),
                ComeBack
            )
            is null
        )
            ComeBack();
    }

    /// <summary>One tap puts the part in; then it is no advice any more.</summary>
    private void OfferPart(RacePartsAdvice part)
    {
        // A build that also sets the body has its own question; a single part is added when it
        // removes nothing (removedItemId 0) and swapped otherwise.
        string question = IsBuild(part)
            ? part.machinePartsSettingList.Exists(static setting => setting.positionId == PositionId.BODY)
                ? "TEXT_ID_RACE_ADVICE_BUILD_PUT_BODY"
                : "TEXT_ID_RACE_ADVICE_BUILD_PUT"
            : part.removedItemId == 0
                ? "TEXT_ID_RACE_ADVICE_PART_ADD"
                : "TEXT_ID_RACE_ADVICE_PART_SWAP";
        MessageBox
            .Ask(
                TextTable.GetText(
                    question,
                    IsBuild(part) ? part.machinePartsSettingList.Count : ItemLookup.NameOf(part.itemId),
                    ItemLookup.NameOf(part.removedItemId)
                ) + (part.needsEntry ? $"\n{TextTable.GetText("TEXT_ID_RACE_ADVICE_ENTERED")}" : ""),
                puts_in =>
                {
                    if (puts_in)
                        Mount(part);
                    else
                        ComeBack();
                }
            )
            ?.TakeReturn();
    }

    private void Mount(RacePartsAdvice part) =>
        m_scene_object.Send(
            Api.MachineUpdateMachineSetting,
            new()
            {
                machineId = part.machineId,
                machinePartsSettingList = part.machinePartsSettingList,
                purgePositionIdList = part.purgePositionIdList,
            },
            answer =>
            {
                // The dialog may have been destroyed while the request ran. After a success the
                // list of hints is updated even so, but the rows are touched only if the dialog
                // still exists.
                if (answer is not null)
                {
                    UserDataHolder.MachineList.SetDirty();
                    SoundUtility.PlayMenuSE(PART_IS_IN);
                    m_scene_object.FinishedArg = true; // who opened this may show the machine
                    // What else was said about parts was meant for the machine as it was.
                    m_race_result_advice_hints_tips_url_list.RemoveAll(static other => other.partsAdvice is not null);
                    if (this != null)
                        ShowRows();
                }
                else if (UserDataHolder.ItemListParts.NeedsSynchronize() && this != null)
                {
                    // A rule forbids it: the part has gone, or the machine is another one by now.
                    m_race_result_advice_hints_tips_url_list.RemoveAll(other => ReferenceEquals(other.partsAdvice, part));
                    ShowRows();
                }
                // Comes after every answer; otherwise the dialog would stay out. After a failure
                // that needs no synchronizing the hint is still listed and can be tapped again.
                ComeBack();
            }
        );

    private void ComeBack()
    {
        // Called back by other scenes, message boxes and requests, which can outlive the dialog.
        if (this != null)
            PlayThen(kAnim_DialogIn, then: null);
    }

    private void PlayThen(string state, Action? then)
    {
        StartRoutine(Play());

        IEnumerator Play()
        {
            // A state that is already current is not replayed, and what follows runs at once.
            if (!m_animator.GetState().IsName(state))
            {
                // HasEnded asks about whichever state the layer is in, so the new state must be in
                // force before the wait begins; PlayNow sees to that.
                m_animator.PlayNow(state);
                yield return null;
                while (!m_animator.HasEnded())
                    yield return null;
            }
            then?.Invoke();
        }
    }

    public void OnClickedClosed()
    {
        RaceUtility.SetAutoOpenAdviceDialog(!m_toggle_check_auto_open.ActiveSelf);
        SoundUtility.PlayMenuSE_TAPCANCEL();
        m_scene_object.CloseSelfScene();
    }

    /// <summary>Tells one hint and offers its page; then calls back, whatever the answer.</summary>
    public static void DisplayAdviceTalk(
        SceneObject? scene_object,
        RaceResultAdviceHintsTipsUrl? advice_hints_tips_url,
        Action? on_finished
    )
    {
        // Without a scene or a hint nothing happens, and on_finished isn't called.
        if (scene_object == null || advice_hints_tips_url is not { } hint)
            return;
        if (hint.textIdList is { Count: > 0 } talk)
            scene_object.OpenScene(SceneID.Talk, new TalkScene.Arg().SetTexts(talk)).AddFinishedEvent(_ => OfferPage());
        else
            OfferPage();

        void OfferPage()
        {
            if (string.IsNullOrEmpty(hint.url))
            {
                on_finished?.Invoke();
                return;
            }
            MessageBox
                .Ask(TextTable.GetText(QuestionOf(hint)), reads =>
                {
                    if (reads)
                    {
                        SoundUtility.PlayMenuSE_NORMALDECIDE();
                        // The callback below follows as soon as the page has been requested, not
                        // when it is closed.
                        scene_object.OpenScene(SceneID.WebView, URLList.Destination.FolderSpecified, hint.url);
                    }
                    on_finished?.Invoke();
                })
                ?.TakeReturn();
        }
    }

    /// <summary>
    /// The question about parts ends in the trigger's id, so each id needs a text of its own.
    /// Unknown types share the question of TYPE_TO_WIN_RACE.
    /// </summary>
    internal static string QuestionOf(RaceResultAdviceHintsTipsUrl hint) =>
        hint.type switch
        {
            TYPE_USER_LEVEL => "TEXT_ID_RECOMMEND_FOR_BEGINNER",
            TYPE_ADVICE_TRIGGER => $"TEXT_ID_RECOMMEND_PARTS_FOR_{hint.raceResultTriggerId}",
            TYPE_COURSE_ATTRIBUTE => "TEXT_ID_RECOMMEND_FOR_ATTRIBUTE",
            _ => "TEXT_ID_RECOMMEND_FOR_TO_WIN_RACE",
        };
}
