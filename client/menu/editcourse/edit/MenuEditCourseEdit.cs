using System.Collections;
using System.Numerics;
using Tavrin.Client.Race;
using Course = Tavrin.Client.Race.Course;

namespace Tavrin.Client.Menu;

/// <summary>
/// The course editor. Sections are laid one behind the other from a palette; the board can be looked at from all sides, the whole
/// course moved and turned on it. The model does the work; commands are refused while it builds.
/// </summary>
[SceneBehaviour]
public sealed partial class MenuEditCourseEdit : MenuScreen
{
    private sealed record Opening
    {
        public MenuEditCourseManager? Manager { get; init; }

        /// <summary>Back from a test run, with the course as it was.</summary>
        public bool IsBack { get; init; }
    }

    private const SceneID SCENE_ID = SceneID.CourseEditMain;
    private const int EDIT_SECTION_MAX = 150,
        DEFAULT_BGM = 11,
        COURSE_NAME_MAX = 20,
        LESSON = 4006200;
    private const float FIELD_OF_VIEW = 50;
    private static readonly Color s_beyond_the_floor = Color.Parse("0B4842");

    [SceneData]
    private RenderTextureController m_render_texture = null!;

    [SceneData]
    private GameObject m_rect_trans_edit_ui_base = null!;

    [SceneData]
    private Label m_course_name_text = null!;
    private readonly Bounds m_top_view_bounds = new(Vector3.Zero, new Vector3(5, 2, 5)),
        m_bg_possible_bounds = new(Vector3.Zero, new Vector3(10, 2, 10)),
        m_move_possible_bounds = new(Vector3.Zero, new Vector3(9.5f, 2, 9.5f)),
        m_camera_length_bounds = new(Vector3.Zero, new Vector3(9.75f, 4, 9.75f));
    private PreviewStage m_stage = null!;
    private CourseSettingBuilder m_builder = null!;
    private Course m_course = null!;
    private CourseEditCamera m_edit_camera = null!;
    private CourseEditInputController m_edit_input_controller = null!;
    private SectionArrow? m_arrow;
    private PlacementArea? m_placement;
    private MenuEditCourseManager m_manager = null!;
    private CourseItemShopManager m_item_shop_manager = null!;
    private Canvas? m_background_canvas;
    private Bounds m_bg_temporary_bounds;
    private float m_window_shape;
    private bool m_is_return_test_run,
        m_has_new_shape,
        m_is_set_up;

    /// <summary>What lies ready on the way to a test run: it should lie there afterwards, too.</summary>
    public sealed record Bench(
        GapBuffer<ICommand> Steps,
        int Section,
        SectinCategory Tab,
        float[] Pulled,
        MenuEditCourseEditPlateSection? Plate,
        OperationSectionMode Mode,
        CameraViewMode View,
        (CourseEditCamera.CameraParameter Round, CourseEditCamera.CameraParameter Above) Places,
        float WindowShape
    );

    private Bench? m_left_bench;

    private CourseRecord Edited => m_manager.CourseEdit!.Course;
    private Transform Sections => m_course.SectionsObject.Transform;

    public static SceneRequest? ChangeScene(MenuEditCourseManager? manager, bool is_prev_manager) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SCENE_ID, new Opening { Manager = manager, IsBack = is_prev_manager });

    /// <summary>It takes the mat away again when there is something to see.</summary>
    protected override bool HasBackGround => false;

    /// <summary>A course that was deleted on another device has gone from the list, too.</summary>
    protected override bool TakeWayBack() => MenuEditCourseTopList.ChangeScene(m_manager) is not null;

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        if (opening.Manager is not { CourseEdit: not null } manager)
        {
            needs.Answer(static (Action<bool> done) => done(false)); // nothing to edit
            return;
        }
        m_manager = manager;
        m_manager.SceneObject = m_scene_object;
        m_is_return_test_run = opening.IsBack;
        m_left_bench = opening.IsBack ? manager.LeftBench : null;
        manager.LeftBench = null;
        // The loader of track serves one scene at a time, and now this one.
        RaceAssetBundleAdapter.Release();
        RaceAssetBundleAdapter.InitialSetup(m_scene_object);
        if (Edited.bgmId == 0)
            Edited.bgmId = DEFAULT_BGM; // first: else a board that nobody has touched would count as changed
        m_is_tutorial = !MenuTutorialManager.CheckClear(LESSON);
        InitializeBeforeConnect();

        SceneRequest backdrop = m_scene_object.AddSceneWithTag(SceneID.BackGround);
        needs.Scene(backdrop);
        needs.Answer(loadCourse);
        needs.Answer(
            (Action<bool> done) =>
                StartRoutine(
                    waitReload(
                        is_loaded =>
                        {
                            if (is_loaded && m_manager.PresetMachineList is null)
                                m_manager.RequestPresetMachineList(done);
                            else
                                done(is_loaded);
                        },
                        knows_stock: opening.IsBack && m_manager.StockSectionItemList.Count > 0
                    )
                )
        );
        if (m_is_tutorial)
            UserDataHolder.ItemListCourseSection.SetDirty(); // the lesson begins with a gift
        UserDataHolder.ItemListCourseSection.Synchronize();
        needs.Table(UserDataHolder.ItemListCourseSection);
        needs.Then(() => m_background_canvas = backdrop.LoadedSceneObject?.SceneCanvas);
    }

    private void InitializeBeforeConnect()
    {
        m_item_shop_manager = CourseItemShopManager.GetInstance();
        m_item_shop_manager.SecneObject = m_scene_object;
        m_stage = new PreviewStage("course editor");
        m_stage.Camera.FieldOfView = FIELD_OF_VIEW;
        m_stage.Camera.BackgroundColor = s_beyond_the_floor;
        m_builder = m_stage.Add<CourseSettingBuilder>("builder");
        var node = new GameObject("Course");
        node.Transform.SetParent(m_builder.Transform, keepWorldPlacement: false);
        m_course = node.AddComponent<Course>();
        m_builder.Ready(m_course);
        m_edit_camera = m_stage.Camera.GameObject.GetOrAddComponent<CourseEditCamera>();
        m_edit_camera.SetMovePossibleBounds(m_move_possible_bounds);
        m_edit_camera.SetCameraLengthBounds(m_camera_length_bounds);
        m_edit_input_controller = GameObject.GetOrAddComponent<CourseEditInputController>();
        m_edit_input_controller.Initialize(m_render_texture.GameObject);
        m_arrow = SectionArrow.Instantiate(new(m_builder.Transform));
        m_arrow?.Draw(false);
        m_placement = PlacementArea.Instantiate(new(m_builder.Transform));
        m_scene_object.OnFront.AddListener(resettingSectionPlateNew);
        m_course_name_text.Text = Edited.name;
        if (m_left_bench is { } bench)
        {
            (m_select_sectin_category, m_select_plate) = (bench.Tab, bench.Plate);
            bench.Pulled.CopyTo(m_scroll_pos_list, 0);
        }
        PreparePanels();
        changeOperationSectionMode(m_left_bench?.Mode ?? OperationSectionMode.Add);
        changeCameraViewMode(CameraViewMode.Top, is_init: true);
        changeCameraViewMode(CameraViewMode.Normal, is_init: true);
    }

    /// <summary>What the player has, and what the shop sells; at the start, and after buying.</summary>
    /// <param name="knows_stock">After a test run. A course that another device has deleted meanwhile can still be saved.</param>
    private IEnumerator waitReload(Action<bool> callback, bool knows_stock = false)
    {
        bool is_good = true,
            has_stock = knows_stock,
            has_lineup = m_item_shop_manager.IsRequestedCourseItemShopLineup;
        if (!knows_stock)
            m_manager.RequestStartEdit(Edited.courseId, is_started => (is_good, has_stock) = (is_good && is_started, true));
        if (!has_lineup)
            m_item_shop_manager.RequestCourseItemLineup(is_known => (is_good, has_lineup) = (is_good && is_known, true));
        while (!has_stock || !has_lineup)
            yield return null;
        if (is_good) // else the palette stays as it is
        {
            setShopItemLineup();
            setSectionPlate();
            updateSectionList();
            updateViewNotHaveText();
        }
        callback(is_good);
    }

    private void loadCourse(Action callback)
    {
        // A course from a test run still lies as the editor had it.
        bool is_back = m_is_return_test_run,
            is_completed = MenuEditCourseManager.IsCompletedCourse(Edited) && !is_back;
        m_is_return_test_run = false;
        m_builder.SetSetting(Edited);
        WhenBuilt(() =>
        {
            TakeScenery();
            if (Edited.xyz.Count < 3)
                PutInTheMiddle();
            if (!is_back) // with the place where it lies now, so that moving it counts as a change
                m_manager.SetEndBackupCourseData(Edited, !is_completed, m_manager.IsRestartBackupData);
            if (!is_completed)
            {
                setStartSectionSetting(0);
                Finish();
                return;
            }
            setStartSectionSetting(m_builder.GetSectionCount() - 1);
            ChangeStartSection(is_reverse: true, () =>
            {
                m_builder.CommitTestTransaction();
                Finish();
            });
        });

        void Finish()
        {
            m_builder.SetActiveIndex(m_builder.GetSectionCount() - 1);
            m_builder.ClearHistory();
            if (m_left_bench is { } bench)
                m_builder.SetHistory(bench.Steps, bench.Section);
            setCameraTargetPos();
            if (checkPossibleArea(out _))
                WarnOfEdge();
            callback();
        }
    }

    /// <summary>Ready courses have no place of their own yet.</summary>
    private void PutInTheMiddle()
    {
        Vector3 middle = m_course.GetCourseBounds().Center;
        m_builder.SetOffsetPosition(-middle.X, -middle.Z);
    }

    protected override void Setup()
    {
        updateSectionUseCount();
        m_update_action_course_move = update_Default;
        m_front_save_button.Clicked.SetListener(onClickedButtonSave);
        m_front_end_edit_button.Clicked.SetListener(onClickedButtonEndEdit);
        CommonInput.IsInputMulti = true;
        SetBackgroundDraw(false);
        ShowWhole();
        if (m_left_bench is { } bench)
        {
            ScrollTo(m_scroll_pos_list[s_tabs[(int)bench.Tab]]);
            WhenBuilt(() =>
            {
                if (bench.View == CameraViewMode.Top)
                    changeCameraViewMode(CameraViewMode.Top);
                if (bench.WindowShape == WindowShape)
                    m_edit_camera.TakeViews(bench.Places);
            });
        }
        m_window_shape = WindowShape;
        m_is_set_up = true;
        if (m_is_tutorial)
            setupTutorial();
    }

    private void ShowWhole()
    {
        if (m_builder.GetSectionCount() > 1)
            WhenBuilt(() => m_edit_camera.ShowWhole(m_course));
    }

    private static float WindowShape => (float)App.Current.Window.Width / App.Current.Window.Height;

    /// <summary>A window that is made narrower would cut the course off. The picture takes its new shape a frame after the window.</summary>
    private void FollowWindow()
    {
        if (m_has_new_shape)
            ShowWhole();
        m_has_new_shape = m_window_shape != WindowShape;
        m_window_shape = WindowShape;
    }

    /// <summary>The mat that other menus lie on covers the board while there is nothing to see.</summary>
    private void SetBackgroundDraw(bool is_draw) => m_background_canvas.OrNull()?.GameObject.SetActive(is_draw);

    protected override void OnUpdate()
    {
        if (!m_is_set_up)
            return;
        FollowWindow();
        if (CommonInput.IsPush())
            m_touched = CommonInput.GetPosition();
        m_edit_input_controller.UpdateController();
        m_edit_camera.ResultInputData = m_edit_input_controller.GetConvertMoveResult();
        checkSectionCollision();
        updateSettingBuilder();
        if (m_is_course_move_mode)
            m_update_action_course_move();
        updateArrow();
        updateTutorial();
        if (m_is_only_looked_at)
            return;
        m_delete_button.IsInteractable = CanDelete;
        if (!m_is_backup_course)
            m_undo_button.IsInteractable = m_builder.CommandHistory is { AtHead: false };
    }

    protected override void OnDestroyed()
    {
        DestroyTutorialCover();
        if (m_stage is null)
            return;
        SetBackgroundDraw(true);
        m_edit_camera.OrNull()?.Disable();
        m_course.SetBackGround(null);
        m_stage.Destroy();
    }

    /// <summary>Another change can't begin yet.</summary>
    private bool isExecuteCommand() =>
        m_builder.IsExecutingBuild || m_section_collision_list.Count > 0 || m_delay_routine is { IsOver: false };

    /// <summary>At once when nothing is being built.</summary>
    private void WhenBuilt(Action? callback)
    {
        if (callback is null)
            return;
        StartRoutine(Wait());

        IEnumerator Wait()
        {
            while (m_builder.IsExecutingBuild)
                yield return null;
            callback.SafeInvoke();
        }
    }

    private Routine delayAction(float wait_time, Action callback)
    {
        return StartRoutine(Wait());

        IEnumerator Wait()
        {
            yield return new WaitSeconds(wait_time);
            callback();
        }
    }

    private void waitFrameAction(int frame, Action callback)
    {
        StartRoutine(Wait());

        IEnumerator Wait()
        {
            for (int i = 0; i < frame; i++)
                yield return null;
            callback.SafeInvoke();
        }
    }
}
