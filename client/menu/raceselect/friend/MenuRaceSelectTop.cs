/*
 * Lists courses as plates on two pages and passes the chosen one on: to the naming of a friend
 * room, or to the settings of a race at a station. Gather sets the manager, picks the first page
 * and fetches its list; Setup builds the pages and calls UpdateView. m_select_course_type decides
 * which list Races returns, so it has to be set before a list is requested or shown. With a course
 * fixed by a CourseParam, that course is the whole list and Setup chooses it at once.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

/// <summary>Courses to choose from, official ones and the player's favourites: for a room of friends, or for a race at a station.</summary>
[SceneBehaviour]
public sealed class MenuRaceSelectTop : MenuScreen
{
    /// <summary>
    /// The values double as page numbers of the SideSelect, cast both ways, so their order must
    /// match the titles in Setup: 0 is the official page, 1 the favourites.
    /// </summary>
    public enum CourseType
    {
        Official,
        Favorite,
        Num,
    }

    private const int PICTURE = 256;

    [SceneData]
    private RectTransform m_obj_side_select = null!;

    [SceneData]
    private RectTransform m_parent_obj = null!;

    [SceneData]
    private TextTableText m_text_no_data = null!;

    [SceneData]
    private TextTableText m_text_own_courses = null!;

    [SceneData]
    private CourseImageCreator m_course_image_creator = null!;
    private MenuRaceSelectManager m_manager = null!;
    private ModelCourse? m_model_course;
    private SideSelect? m_pages;
    /// <summary>
    /// The default survives only at a station with no course to come back to; in the other cases
    /// Gather sets it.
    /// </summary>
    private CourseType m_select_course_type = CourseType.Favorite;
    /// <summary>
    /// Holds the player's own courses at a station, a fixed course that has a profileId, or else
    /// the favourites. Null means not known, and requestCourseList then has nothing to show ahead
    /// of the answer.
    /// </summary>
    private List<RaceInfo>? m_favolite_race_info_list;
    private Routine? m_corutine_thumbnail;

    private bool IsForStation => m_manager.SelectRaceType == RaceType.UgcStationTestRun;
    /// <summary>
    /// Can be there with a null Course, so its users test that separately.
    /// </summary>
    private MenuRaceSelectFriendMatchTop.CourseParam? Fixed =>
        IsForStation ? null : m_manager.PrevManager as MenuRaceSelectFriendMatchTop.CourseParam;

    /// <summary>The course that the player comes back from.</summary>
    private CourseRecord? Before => IsForStation ? (m_manager.PrevManager as UgcCreateRace.CreateRaceInfo)?.Course : null;
    /// <summary>
    /// True only for a free choice of course among friends, the one case in which plates offer to
    /// become favourites.
    /// </summary>
    private bool KeepsFavorites => !IsForStation && Fixed is null;

    public static SceneRequest? ChangeScene(MenuRaceSelectManager manager) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.RaceSelect, manager);

    protected override void Gather(Needs needs, object?[] arg)
    {
        m_manager = arg.FirstOrDefault() as MenuRaceSelectManager ?? GetInstance();
        m_manager.SceneObject = m_scene_object;
        // A course with a profileId opens the second page, any other the official one. With
        // neither a former nor a fixed course the profileId is null too, so a free choice begins
        // with the official courses.
        if (!IsForStation || Before is not null)
            m_select_course_type = string.IsNullOrEmpty((Before ?? Fixed?.Course)?.profileId) ? CourseType.Official : CourseType.Favorite;
        SoundUtility.PlayBGM(IsForStation ? SoundID.BgmID.TVRN_BGM_Mode_Race_Event : SoundID.BgmID.TVRN_BGM_Mode_Everyone_Mode);
        // Fetched anew each time.
        m_manager.FriendRaceInfoList = null;
        m_manager.RaceInfoFavoriteList = null;
        // At a station a failed request counts as answered, so the scene opens all the same and
        // the step below can try the official courses.
        needs.Answer((Action<bool> done) => requestCourseList(m_select_course_type, is_known => done(is_known || IsForStation)));
        // Needed on the official page as well, where each plate shows whether it is a favourite.
        // Its failure is ignored, as the courses can be chosen without it.
        if (KeepsFavorites)
            needs.Then(() => needs.Answer((Action done) => m_manager.RequestCourseFavoriteList(_ => done())));
        if (ModelCourse.GetFacade() is null)
            needs.Scene(ModelCourse.AddScene());
        if (IsForStation)
        {
            m_scene_object.CloseSceneWithTag(SceneID.Footer);
            needs.Bar(UgcFooter.AddScene(), () => UgcFooter.GetFacade()?.ChangeInfo(OnClickedButtonClose, OnClickedButtonClose));
            // Runs after the first answer. With no courses of one's own the type is switched
            // inside the call, before the request, so Setup opens the official page.
            needs.Then(() =>
            {
                if (Races.Count == 0)
                    needs.Answer((Action<bool> done) => requestCourseList(m_select_course_type = CourseType.Official, done));
            });
        }
        else
            needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race) { on_back = OnClickedButtonClose });
    }

    protected override void Setup()
    {
        m_model_course = ModelCourse.GetFacade();
        var pages = new SideSelect.Arg(
            "TEXT_ID_CREATE_RACE_TITLE",
            (int)m_select_course_type,
            ["TEXT_ID_OFFICIAL_COURSE", IsForStation ? "TEXT_ID_UI_MY_COURSES" : "TEXT_ID_FAVORITE_COURSE"],
            new_list: null,
            flag_auto_change_index: true,
            m_obj_side_select
        );
        pages.OnChanged.AddListener(ChangeCourseType);
        m_pages = SideSelect.Instantiate(pages);
        UpdateView();
        // Scrolls to the course the player came from. Place 0 is left out, being the start of the
        // list already, and a place above 0 means at least two races, so the divisor is never 0.
        // Place 3 of 7 gives 1 - 3 / 6 = 0.5, the last place 0.
        if (Before is { } before && Races.FindIndex(race => race.course?.courseId == before.courseId) is > 0 and var place)
        {
            // The plates have only just been made; the position is worked out against their
            // finished layout.
            App.Current.Interface.LayoutNow();
            m_parent_obj.GetComponentInParent<ScrollView>()!.NormalizedPosition = new Vector2(0, 1 - place / (Races.Count - 1f));
        }
        // The fixed course is the only race in the list, hence index 0.
        if (Fixed?.Course is not null)
            OnClickedButtonDecide(0);
        executeTutorial();
    }

    protected override void OnDestroyed() => m_model_course.OrNull()?.Leave(SceneID.RaceSelect);

    /// <summary>
    /// The type changes before the answer because Races and UpdateView read it. The callback may
    /// run twice, first for the known list and then for the new one. After a first success shown is
    /// the new page, so a refresh that fails leaves the player there.
    /// </summary>
    private void ChangeCourseType(int index)
    {
        CourseType shown = m_select_course_type;
        m_select_course_type = (CourseType)index;
        requestCourseList(m_select_course_type, is_known =>
        {
            // The answer may come after the scene has been left.
            if (IsDestroyed)
                return;
            if (is_known)
            {
                shown = m_select_course_type;
                UpdateView();
                executeTutorial();
            }
            else
            {
                m_select_course_type = shown; // its courses still stand there
                m_pages.OrNull()?.ChangeIndex((int)shown);
            }
        });
    }

    /// <summary>
    /// Fills the list that Races reads for this type, then reports whether it is known. For
    /// favourites that are known already on_finished runs twice, so callers must bear a second
    /// call.
    /// </summary>
    private void requestCourseList(CourseType type, Action<bool> on_finished)
    {
        if (Fixed is { } start)
        {
            if (start.Course is { } course)
            {
                List<RaceInfo> only =
                [
                    new RaceInfo
                    {
                        raceUniqueId = start.UniqueId,
                        course = course,
                        name = course.name,
                    },
                ];
                // The same test as in Gather, so the course lands in the list that belongs to the
                // page chosen there.
                if (string.IsNullOrEmpty(course.profileId))
                    m_manager.FriendRaceInfoList = only;
                else
                    m_favolite_race_info_list = only;
            }
            on_finished(true);
        }
        else if (type == CourseType.Official)
        {
            // Official courses are fetched once per visit, since Gather clears them; the
            // favourites are asked for each time.
            if (m_manager.FriendRaceInfoList is not null)
                on_finished(true);
            else
                m_manager.RequestFriendRaceList(on_finished);
        }
        else
        {
            // What is known is shown while the new list comes.
            if (m_favolite_race_info_list is not null)
                on_finished(true);
            // These races get no raceUniqueId; at a station Choose passes on only the course. A
            // null answer keeps the former list.
            if (IsForStation)
                UgcCreateRace.RequestUgcMyCourse(courses =>
                {
                    if (courses is not null)
                        m_favolite_race_info_list = courses.ConvertAll(static course => new RaceInfo
                        {
                            name = course.name,
                            course = course,
                        });
                    on_finished(courses is not null);
                });
            else
                m_manager.RequestCourseFavoriteList(is_known =>
                {
                    // Entries without a race are dropped, and a failed request leaves the former
                    // list in place.
                    if (is_known)
                        m_favolite_race_info_list =
                        [
                            .. (m_manager.RaceInfoFavoriteList ?? []).Select(static one => one.raceInfo).OfType<RaceInfo>(),
                        ];
                    on_finished(is_known);
                });
        }
    }

    /// <summary>
    /// Looked up anew at each read, and empty rather than null. The plates keep indices into it, so
    /// a page whose list has been replaced needs UpdateView.
    /// </summary>
    private List<RaceInfo> Races =>
        (m_select_course_type == CourseType.Favorite ? m_favolite_race_info_list : m_manager.FriendRaceInfoList) ?? [];

    private void UpdateView()
    {
        m_parent_obj.GameObject.RemoveChildren();
        List<(CoursePlate Plate, CourseRecord Course)> wanted = [];
        for (int i = 0; i < Races.Count; i++)
        {
            // A copy for the closure: i is shared by all rounds of the loop, so each plate would
            // otherwise choose with its final value, one past the end.
            int index = i;
            CourseRecord? course = Races[i].course;
            if (
                CoursePlate.Instantiate(
                    new CoursePlate.Arg(
                        Races[i].name,
                        course?.comment ?? "",
                        MenuUtility.GetCourseAttribute(course),
                        course?.effect ?? 0,
                        image: null,
                        m_parent_obj
                    )
                )
                is not { } plate
            )
                continue;
            // A plate that couldn't be made was skipped above, yet the index still fits, because
            // it counts races and not plates.
            plate.OnSelected.AddListener(() => OnClickedButtonDecide(index));
            if (m_select_course_type == CourseType.Official && KeepsFavorites)
                OfferFavorite(plate, Races[i]);
            if (course is not null)
                wanted.Add((plate, course));
        }
        m_text_no_data.text = IsForStation ? "TEXT_ID_SELECT_EDIT_COURSE_NO_DATA" : "TEXT_ID_UI_NO_FAVOURITE_COURSES";
        m_text_no_data.GameObject.SetActive(Races.Count == 0);
        m_text_own_courses.GameObject.SetActive(KeepsFavorites && m_select_course_type == CourseType.Favorite && Races.Count > 0);
        // The former run works for plates that have just been removed, so it stops before the new
        // one starts.
        m_corutine_thumbnail?.Stop();
        m_corutine_thumbnail = StartRoutine(MakePictures(wanted));
    }

    /// <summary>The newest favourite is also where test runs go, so that an older one can be chosen again.</summary>
    private void OfferFavorite(CoursePlate plate, RaceInfo race)
    {
        // The place is looked up again at the tap, since other plates may have changed the order
        // since this one was drawn. After saving, the method calls itself so that the plate shows
        // its new state.
        plate.OfferFavorite(PlaceAmongFavorites(race) >= 0, () =>
        {
            // Place 0 is the newest favourite already, so there is nothing to save.
            if (PlaceAmongFavorites(race) == 0)
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UI_FIRST_FAVOURITE", title: "TEXT_ID_FAVORITE_COURSE");
            else
                MenuUtility.InstantiateConfirmFavoriteCourse(race.raceUniqueId, is_saved =>
                {
                    if (!is_saved || !plate.IsAlive())
                        return;
                    SoundUtility.PlayMenuSE_NORMALDECIDE(); // the question's key is silent
                    List<RaceInfoFavorite> favorites = m_manager.RaceInfoFavoriteList ??= [];
                    // Removed before it is inserted, so the course stands in the list once: with
                    // A, B, C, choosing C gives A, B and then C, A, B.
                    if (PlaceAmongFavorites(race) is >= 0 and var place)
                        favorites.RemoveAt(place);
                    favorites.Insert(0, new RaceInfoFavorite { raceInfo = race });
                    // With null the favourites page waits for the server's list instead of first
                    // showing the old one.
                    m_favolite_race_info_list = null; // lacks it
                    OfferFavorite(plate, race);
                });
        });
    }

    /// <returns>Less than 0 = it's no favourite.</returns>
    private int PlaceAmongFavorites(RaceInfo race) =>
        m_manager.RaceInfoFavoriteList?.FindIndex(one => one.raceInfo?.course?.courseId == race.course?.courseId) ?? -1;

    /// <summary>One after the other.</summary>
    private IEnumerator MakePictures(List<(CoursePlate Plate, CourseRecord Course)> wanted)
    {
        foreach ((CoursePlate plate, CourseRecord course) in wanted)
        {
            // Checked before each picture, because the ModelCourse may vanish while the one before
            // is being made.
            if (!m_model_course.IsAlive())
                yield break;
            // Waiting here is what keeps the pictures in sequence; the next is asked for when this
            // one is done.
            yield return m_model_course.WaitThumbnail(
                course,
                SceneID.RaceSelect,
                bg_display: true,
                PICTURE,
                PICTURE,
                plate,
                plate.SetupSprite,
                m_course_image_creator
            );
        }
        m_corutine_thumbnail = null;
    }

    public void OnClickedButtonDecide(int index)
    {
        Choose(index);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    private void Choose(int index)
    {
        // An index outside the list gives null, which also clears the former choice and ends here.
        m_manager.SelectRaceInfo = Races.ElementAtOrDefault(index);
        if (m_manager.SelectRaceInfo is not { } race)
            return;
        if (m_manager.SelectRaceType == RaceType.FriendMatch)
            MenuRaceSelectFriendMatchTop.OpenSceneRoomCodeNaming(m_manager, default_text: null, m_course_image_creator);
        else if (IsForStation && m_manager.PrevManager is UgcCreateRace.CreateRaceInfo create)
        {
            // Written before any question is answered, so Before finds this course when the player
            // returns, even after a No.
            create.Course = race.course;
            // One's own course goes straight on, an official one is confirmed first. That dialog
            // goes to executeTutorial so an arrow can point at its yes button.
            if (m_select_course_type == CourseType.Favorite)
                GoToSettings(create);
            else
                executeTutorial(MenuUtility.InstantiateMessageBoxYesNo("TEXT_ID_UGC_CONFIRM_CREATE_RACE_OFFICIAL_COURSE", yes =>
                    {
                        if (yes)
                            GoToSettings(create);
                    }));
        }
    }

    /// <summary>
    /// The rules are fetched and stored first, because the settings scene receives them within
    /// create.
    /// </summary>
    private static void GoToSettings(UgcCreateRace.CreateRaceInfo create) =>
        UgcCreateRace.RequestUgcRegulationList(rules =>
        {
            create.RegulationList = rules;
            MenuUserCupCreateDetailSetting.ChangeScene(create);
        });

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        GoBack();
    }

    /// <summary>
    /// The same way as the button but without its sound; true reports that the step back has been
    /// dealt with.
    /// </summary>
    protected override bool TakeWayBack()
    {
        GoBack();
        return true;
    }

    /// <summary>
    /// Three ways: to the station's main scene, to where a CourseParam came from, or to the friend
    /// match scene with the same manager, so its key is kept.
    /// </summary>
    private void GoBack()
    {
        // Race slots holding 0, 0 and 2 races open the list; all at 0, or no slot list at all,
        // don't, as null == true is false.
        if (IsForStation)
            UgcStationMain.ChangeScene(
                race_info: null,
                // Without a race the station itself offers to create one.
                flag_open_race_list: UgcUtility.GetCurrentRaceInfoList()?.Exists(static slot => slot.raceInfo.Count > 0) == true,
                flag_race_result_owner_battle: false
            );
        else if (m_manager.PrevManager is MenuRaceSelectFriendMatchTop.CourseParam start)
            start.GoBack();
        else
            MenuRaceSelectFriendMatchTop.ChangeScene(m_manager);
    }

    /// <summary>
    /// Does nothing unless a tutorial is already active. It is called again after each change of
    /// page, when the plates an arrow may point at are new.
    /// </summary>
    private void executeTutorial(SelectDialog? dialog = null)
    {
        if (MenuTutorialManager.GetActiveTutorialId() > 0)
            MenuTutorialManager.ExecuteTutorial(
                (button_id, arrow_position, arrow_type, _) =>
                {
                    MenuTutorialManager.InstantiateViewArrowObject(getButtonObject(button_id, dialog), arrow_position, arrow_type);
                    MenuTutorialManager.ClearTutorial(null);
                },
                dialog
            );
    }

    /// <summary>
    /// Gives null when the widget asked for isn't there. Ids not named here are looked up in the
    /// footer.
    /// </summary>
    private GameObject? getButtonObject(int button_id, SelectDialog? dialog) =>
        button_id switch
        {
            Definitions.Button.FUNC_YES => dialog.OrNull()?.GetButtonObject(button_id),
            Definitions.Button.FUNC_LEFT => m_obj_side_select.GetComponentInChildren<SideSelect>()?.GetButtonObject(button_id),
            Definitions.Button.UGC_FOOTER_MY_STATION => UgcFooter.GetFacade()?.GetButtonObject(button_id),
            Definitions.Button.UGC_LIST_TOP => m_parent_obj.GetComponentInChildren<CoursePlate>()?.GetButtonObject(button_id),
            _ => m_footer.OrNull()?.GetButtonObject(button_id),
        };
}
