/*
 * Lets the player pick one of the drawn courses, look at it, have the courses drawn anew, and go
 * on to the rivals. Gather collects the manager, the course scene and the course list; Setup then
 * fills the screen and connects the buttons. The selection lives in MenuPvpCourseManager, and
 * UpdateCourseView redraws whatever depends on it, so a change is made there first and shown
 * afterwards. A static id keeps an unconfirmed choice across visits until a rival list has been
 * received for it.
 */
using System.Collections;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The first step of a battle: one of the drawn courses.</summary>
[SceneBehaviour]
public sealed class MenuPvpTop : MenuScreen
{
    /// <summary>
    /// The large pictures are drawn at the size of their place on the screen, which has to be laid
    /// out before it can be measured.
    /// </summary>
    private const int FRAMES_TO_LAY_OUT = 3;

    [SceneData]
    private CourseImageCreator m_course_image_creator = null!;

    [SceneData]
    private MenuPvpCourseOnOffButton[] m_course_button = [];

    [SceneData]
    private CourseImage m_course_image_main = null!;

    [SceneData]
    private GameObject m_course_select_message = null!;

    [SceneData]
    private MenuPvpOnOffButton m_button_ok = null!;

    [SceneData]
    private ButtonEx m_course_preview = null!;

    [SceneData]
    private MenuPvpSeasonImage m_header_logo = null!;

    [SceneData]
    private MenuPvpHeader m_header = null!;

    [SceneData]
    private MenuPvpCourseChangeOnOffButton m_button_course_change = null!;

    [SceneData]
    private Label m_text_course_name = null!;

    [SceneData]
    private Label m_text_course_parameter = null!;

    [SceneData]
    private GameObject m_go_course_parameter = null!;

    [SceneData]
    private GameObject m_go_promotion_bg = null!;

    /// <summary>The course that was chosen but not confirmed: after a look at home it still is.</summary>
    private static int s_chosen_course;

    /// <summary>
    /// Set in Gather, and the two properties below read through it, so they must not be used
    /// earlier.
    /// </summary>
    private MenuPvpManager m_pvp_manager = null!;
    private ModelCourse? m_model_course;

    private MenuPvpCourseManager pvpCourseManager => m_pvp_manager.pvpCourseManager;
    /// <summary>
    /// Null until a list has arrived, which is why its readers fall back to no courses.
    /// </summary>
    private ApiTavrinResponseRacePvpCourseList? pvpCourseList => pvpCourseManager.responseCourseList;

    /// <summary>
    /// Static state could outlive a run, so the choice is put back to 0, the value for no course.
    /// </summary>
    [BeforeFirstScene]
    private static void Begin() => s_chosen_course = 0;

    public static void ChangeScene(MenuPvpManager? manager)
    {
        if (manager is not null)
            SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.PvpTop, manager);
    }

    protected override void Gather(Needs needs, object?[] arg)
    {
        // Without a manager nothing further is asked for, since the requests below need its season
        // and its course manager.
        if (!needs.Given<MenuPvpManager>(arg, out MenuPvpManager? manager))
            return;
        m_pvp_manager = manager;
        m_pvp_manager.sceneObject = m_scene_object;
        // A course scene that is already there is used again; a second one is not added.
        needs.Scene(ModelCourse.GetFacade() is null ? ModelCourse.AddScene() : null);
        // The callback turns the list into a yes or no: a null list reports the need as failed.
        needs.Answer(
            (Action<bool> done) =>
                pvpCourseManager.RequestPvpCourseList(m_pvp_manager.pvpInfoManager.currentPvpSeasonId, list => done(list is not null))
        );
        needs.Footer(
            new Footer.ChangeSelectInfo(Footer.TopModeButtonType.GrandPrix)
            {
                flag_esc_home = true,
                prev_clicked_change_scene_button = Leave,
            }
        );
    }

    protected override void OnNewHour() => m_pvp_manager.FollowSeason();

    protected override void Setup()
    {
        m_model_course = ModelCourse.GetFacade();
        new MenuPvpHeaderController().Initialize(m_pvp_manager, m_header);
        m_go_promotion_bg.SetActive(m_pvp_manager.IsPromotionSeries);
        if (pvpCourseList?.pvpInfo is { } info)
            m_header_logo.SetSeasonId(info.seasonId);
        // A selection still held by the manager wins. Otherwise the remembered id is looked up in
        // the current list, and an id that is no longer drawn gives null, which shows the screen
        // without a choice. This must come before UpdateCourseView, which reads the selection.
        pvpCourseManager.selectedCourseInfo ??= pvpCourseList?.pvpCourseInfoList.Find(static info => info?.id == s_chosen_course);
        ShowCourses();
        m_button_ok.onClick = OnClickButtonOK;
        m_button_course_change.onClick = OnClickButtonCourseChange;
        m_button_course_change.SetRemainCount(pvpCourseManager.courseChangeRemainCount);
        UpdateCourseView();
        MenuTutorialManager.executeTutorial(null);
        MenuPvpManager.SetBgm(m_pvp_manager.IsPromotionSeries);
    }

    /// <summary>The course under the screen is emptied before another screen takes its place.</summary>
    private void Leave(Action<bool> on_left)
    {
        m_model_course.OrNull()?.Leave(SceneID.PvpTop);
        on_left(true);
    }

    /// <summary>
    /// Covers the ways out that do not pass through the footer. The model is null if Setup never
    /// ran, and then there is nothing to leave.
    /// </summary>
    protected override void OnDestroyed() => m_model_course.OrNull()?.Leave(SceneID.PvpTop);

    private void ShowCourses()
    {
        // The creator gets its scene and model first, because the buttons below draw their
        // pictures through it.
        m_course_image_creator.SetSceneIDAndModelCourse(SceneID.PvpTop, m_model_course);
        for (int i = 0; i < m_course_button.Length; i++)
        {
            // A copy for each turn of the loop: the handlers would otherwise share i and all
            // report the length of the array.
            int index = i;
            // With 3 courses and 4 buttons the last lookup gives null, and that button is hidden.
            PvpCourseInfo? info = pvpCourseList?.pvpCourseInfoList.ElementAtOrDefault(i);
            m_course_button[i].GameObject.SetActive(info is not null);
            if (info?.course is { } course)
                m_course_button[i].SetCourse(m_course_image_creator, course);
            m_course_button[i].onClick = () => OnClickCourseButton(index);
        }
        m_course_image_creator.ComeWithScreen();
        StartRoutine(DrawLargePictures());
    }

    /// <summary>Before a course is touched, which then only has to read its picture.</summary>
    private IEnumerator DrawLargePictures()
    {
        for (int frame = 0; frame < FRAMES_TO_LAY_OUT; frame++)
            yield return null;
        // The sprites have no target and are disposed on arrival; the work is done for the sake of
        // later requests at the same size. That size is cut to whole pixels, 512.7 becoming 512.
        foreach (PvpCourseInfo info in pvpCourseList?.pvpCourseInfoList ?? [])
            if (info.course is { } course && m_course_image_main.RectTransform is { } place)
                m_course_image_creator.CreateSprite(target: null, course, (int)place.Rect.Width, (int)place.Rect.Height, static sprite =>
                    sprite.Dispose()
                );
    }

    private void OnClickCourseButton(int index)
    {
        // Selection and remembered id change together, before the view is drawn from them. An
        // index beyond the list clears both, to null and 0.
        pvpCourseManager.selectedCourseInfo = pvpCourseList?.pvpCourseInfoList.ElementAtOrDefault(index);
        s_chosen_course = pvpCourseManager.selectedCourseInfo?.id ?? 0;
        UpdateCourseView();
        SoundUtility.PlayMenuSE_GENERALPRESS();
    }

    private void UpdateCourseView()
    {
        PvpCourseInfo? chosen = pvpCourseManager.selectedCourseInfo;
        // An entry without course data counts as no choice. Where this is true, chosen is not null
        // either, which the exclamation marks below depend on.
        bool has_course = chosen?.course is not null;
        m_course_select_message.SetActive(!has_course);
        m_course_preview.GameObject.SetActive(has_course);
        m_go_course_parameter.SetActive(has_course);
        if (has_course)
            m_course_image_main.SetCourse(m_course_image_creator, chosen!.course);
        else
            m_course_image_main.ClearCourse();
        m_text_course_name.Text = has_course ? TextTable.GetText(chosen!.course!.name) : "";
        m_text_course_parameter.Text = has_course ? GetCourseParameterText(chosen!) : "";
        m_button_ok.SetOn(has_course);
        // Compared by reference, so the lit button is the one holding the chosen entry itself, not
        // one with equal content.
        for (int i = 0; i < m_course_button.Length; i++)
            m_course_button[i].SetOn(has_course && ReferenceEquals(pvpCourseList?.pvpCourseInfoList.ElementAtOrDefault(i), chosen));
    }

    /// <summary>
    /// The rate is divided by ten before it is shown, so 870 reads as 87.
    /// </summary>
    private static string GetCourseParameterText(PvpCourseInfo info) =>
        $"{TextTable.GetText("TEXT_ID_PVP_TOP_FINISH")}: {info.completeRate / 10}{TextTable.GetText("TEXT_ID_PVP_TOP_FINISH_PERCENT")}\n{TextTable.GetText("TEXT_ID_PVP_TOP_SELECT")}: {info.selectCount.ToCommaString()}";

    private void OnClickButtonOK()
    {
        if (pvpCourseManager.selectedCourseInfo is not { } course)
        {
            SoundStock.OnTapAnswered(); // a pale key is silent
            return;
        }
        MenuUtility.InstantiateMessageBoxYesNo(TextTable.GetText("TEXT_ID_PVP_TOP_CAVEAT_01"), yes =>
        {
            // A no leaves everything as it was. The course is the one captured when the key was
            // pressed, so the request matches what the player was asked about.
            if (yes)
                m_pvp_manager.pvpRivalManager.RequestPvpRivalList(m_pvp_manager.pvpInfoManager.currentPvpSeasonId, course, has_rivals =>
                {
                    // If no rivals come, the player stays here with the choice intact. The
                    // remembered id is dropped after success, because the choice is then confirmed
                    // and should not return on the next visit.
                    if (!has_rivals)
                        return;
                    s_chosen_course = 0;
                    SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
                    MenuPvpRival.ChangeScene(m_pvp_manager);
                });
        });
    }

    public void OnButtonCoursePreview()
    {
        // The preview button is hidden while no course is chosen; this test also covers a press
        // that arrives all the same.
        if (pvpCourseManager.selectedCourseInfo?.course is not { } course)
            return;
        MenuRaceSelectPreview.OpenScene(course);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    private void OnClickButtonCourseChange()
    {
        // With 0 changes left the player gets a notice and no request is sent; otherwise the
        // question names the number that remains.
        int left = pvpCourseManager.courseChangeRemainCount;
        if (left < 1)
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_PVP_COURSE_CHANGE_DIALOG_NO");
        else
            MenuUtility.InstantiateMessageBoxYesNo(TextTable.GetText("TEXT_ID_PVP_COURSE_CHANGE_DIALOG_DESCRIPTION", left), yes =>
            {
                if (!yes)
                    return;
                SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
                pvpCourseManager.RequestChangePvpCourseList(m_pvp_manager.pvpInfoManager.currentPvpSeasonId, is_drawn =>
                {
                    // A new draw is not patched into this screen: the manager enters the hub
                    // again, keeping its context. If the draw fails, the old courses stay.
                    if (is_drawn)
                        m_pvp_manager.EnterHub(keeps_context: true);
                });
            });
    }

    public void OnClickHelpButton()
    {
        m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.PvpHelp);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    /// <summary>
    /// Opened without an end callback, since nothing here waits for the record to close, unlike in
    /// MenuPvpSeason.
    /// </summary>
    public void OnClickBattleRecordButton() => MenuPvpDetailDialog.OpenDetailDialog(m_scene_object, m_pvp_manager);
}
