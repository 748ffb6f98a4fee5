/*
 * Builds courses from lists of piece ids with the game's CourseBuilder and checks the joints,
 * props, scenery and colours that come out. Record turns ids into a course record; Build hands it
 * to a builder, runs frames until the pieces stand in m_course and returns them for the facts to
 * measure or change. Whether a ring closes is also compared with Track, which lays the same ids
 * for the server. The constructor needs the running game of the fixture, and Dispose destroys the
 * objects before it releases the race assets.
 */
using System.Numerics;
using System.Reflection;
using Tavrin.Client.Menu;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Protocol.Records;
using Course = Tavrin.Client.Race.Course;
using CourseRecord = Tavrin.Protocol.Records.Course;

namespace Tavrin.Tests.Play;

/// <summary>Courses out of the built pieces, as players lay them: not always closing, not always whole.</summary>
public sealed class CourseBuildTests : IClassFixture<RunningGame>, IDisposable
{
    private const int Gate = 30110199,
        Long = 30110100,
        Short = 30110200,
        Curve = 30120300,
        Changer = 30140100,
        HalfCurve = 30120100,
        Corner = 30160100,
        Up = 30130100,
        Down = 30130200,
        Jump = 30130300;
    private const int Pillar = 30690100,
        Shop = 30401000,
        Stadium = 30401100;

    /// <summary>Ends 0.36 before its start.</summary>
    private static readonly int[] s_short_oval = [Gate, Long, Curve, Curve, Long, Long, Short, Curve, Curve];

    /// <summary>
    /// Shared by the facts of this class, while the node and the course below are made anew for
    /// each fact.
    /// </summary>
    private readonly RunningGame m_game;
    private readonly GameObject m_node = new("builder");
    private readonly Course m_course = new GameObject("course").AddComponent<Course>();

    public CourseBuildTests(RunningGame game)
    {
        m_game = game;
        // The course hangs under the node, so that destroying the node in Dispose takes the
        // course, its pieces and the builders along.
        m_course.Transform.SetParent(m_node.Transform);
        Assert.True(RaceAssetBundleAdapter.InitialSetup(game.Scene));
    }

    public void Dispose()
    {
        EngineObject.Destroy(m_node);
        // A frame passes between destroying the objects and releasing the assets they were built
        // from.
        m_game.Wait(1);
        RaceAssetBundleAdapter.Release();
    }

    private static CourseRecord Record(int[] pieces) =>
        new() { scenery = Shop, sectionList = [.. pieces.Select(id => new CourseSection { itemId = id })] };

    private Section[] Build(CourseRecord record)
    {
        // Building runs over several frames and ends in the callback; Begin only tells whether it
        // could start. Each call adds another builder to the node but fills the same course, so
        // pieces from an earlier Build shouldn't be used after a new one.
        bool is_built = false;
        Assert.True(
            m_node
                .AddComponent<CourseBuilder>()
                .Begin(m_course, record, for_race_build: true, is_create_bgobject: true, is_check_buld_dummy_section: true, () =>
                    is_built = true
                )
        );
        m_game.FramesUntil(() => is_built);
        m_game.Wait(2);
        return m_course.GetAllSection()!;
    }

    private static void AssertJoined(Section[] pieces, bool is_ring)
    {
        // In a ring the last piece is also held against the first: 9 pieces have 9 joints. An open
        // course stops one earlier, with 8.
        for (int i = 0; i < pieces.Length - (is_ring ? 0 : 1); i++)
            Assert.InRange(
                Vector3.Distance(pieces[i].GetEndPoint()!.Position, pieces[(i + 1) % pieces.Length].GetStartPoint().Position),
                0,
                0.001f
            );
    }

    [Theory]
    [InlineData(Gate, Long, Curve, Curve, Long, Long, Short, Curve, Curve)]
    [InlineData(Gate, Long, Corner, Corner, Long, Long, Short, Corner, Corner)]
    [InlineData(Gate, HalfCurve, Short, HalfCurve, Curve, Long, Short, Curve, Short, Curve, Short)]
    [InlineData(Long, Long, Curve, Long, Long, Curve, Short, Changer, Curve, Long, Long, Curve, Gate)]
    public void A_ring_that_nearly_closes_is_closed(params int[] pieces)
    {
        Section[] built = Build(Record(pieces));
        Assert.True(m_course.IsAdjustToClosedCourse());
        Assert.True(m_course.IsCloseCourse());
        AssertJoined(built, is_ring: true);
        // One id can stand for several sections, so the built count is held against the sum of the
        // group sizes, not against the number of ids.
        Assert.Equal(pieces.Sum(SectionFactory.GetGroupSectionCount), built.Length);
        // Client and server judge the same ids separately, and a ring must count as closed on both
        // sides.
        Assert.True(IsRingForTheServer(pieces));
    }

    [Fact]
    public void A_gap_that_no_straight_can_close_stays_open_for_both_sides()
    {
        // Only the gate and one short straight lie between the pairs of curves, and the gap is
        // left as it is instead of being stretched shut.
        int[] pieces = [Gate, Curve, Curve, Short, Curve, Curve];
        Build(Record(pieces));
        Assert.False(m_course.IsAdjustToClosedCourse());
        Assert.False(IsRingForTheServer(pieces));
    }

    /// <summary>Only the straight behind the start could be stretched, and in a finished course that is the first piece.</summary>
    [Fact]
    public void A_course_is_as_closed_in_the_editor_as_when_it_is_finished()
    {
        int[] behind_start = [Long, Down, Curve, Down, Curve, Up, Up, Curve, Jump, Curve];
        // The same ring is built twice, once with the gate as its first piece and once as its
        // last. Both must give the same answer, or a course would change its state on being
        // finished.
        Build(Record([Gate, .. behind_start]));
        Assert.False(m_course.IsCloseCourse());
        Build(Record([.. behind_start, Gate]));
        Assert.False(m_course.IsCloseCourse());
    }

    [Fact]
    public void A_single_short_piece_is_built_and_stays_open()
    {
        Assert.Equal(Short, Build(Record([Short]))[0].SectionData!.itemId);
        Assert.False(m_course.IsAdjustToClosedCourse());
    }

    /// <summary>
    /// A list that can't be laid at all gives null and fails the test with an exception, so false
    /// here means laid but open.
    /// </summary>
    private static bool IsRingForTheServer(int[] pieces) =>
        Track.TryLay(RaceCatalogue.Default, [.. pieces.Select(piece => new LaidPiece(piece, 0))], out _)!.IsClosed;

    [Fact]
    public void A_kept_closure_can_be_taken_back_and_never_adds_up()
    {
        // Sits on the same object as the builder and is there before the build starts.
        AdjustSection closure = m_node.AddComponent<AdjustSection>();
        Section[] built = Build(Record(s_short_oval));
        // Reads the scales anew at each call, while closed keeps a copy from just after the build
        // to compare with.
        Vector3[] Scales() => [.. built.Select(piece => piece.Transform.LocalScale)];
        Vector3[] closed = Scales();
        closure.AdjustEnable = false;
        Assert.False(m_course.IsCloseCourse());
        // A scale of one on each piece shows that the closure was nothing but stretching, and that
        // all of it is taken back.
        Assert.All(Scales(), scale => Assert.Equal(Vector3.One, scale));
        closure.AdjustEnable = true;
        // Switched on twice on purpose: if the second time stretched pieces that are already
        // stretched, the scales would differ from the first closure.
        closure.AdjustEnable = true;
        Assert.All(Scales().Zip(closed), pair => Assert.InRange(Vector3.Distance(pair.First, pair.Second), 0, 0.001f));
        AssertJoined(built, is_ring: true);
    }

    [Fact]
    public void Menus_show_a_ring_as_closed_as_the_race_does()
    {
        ModelCourse.AddScene();
        m_game.FramesUntil(() => ModelCourse.GetFacade() is not null);
        m_game.Wait(5);
        bool is_built = false;
        ModelCourse model = ModelCourse.GetFacade()!;
        model.CreateCourse(Record(s_short_oval), with_bgobject: false, () => is_built = true);
        m_game.FramesUntil(() => is_built);
        Assert.True(model.RaceCourse!.IsCloseCourse());
        // There is no shadow plane until CreateShadow has finished.
        Assert.Null(model.RaceCourse.GetAmbientShadowPlane());
        bool has_shade = false;
        model.CreateShadow(model.RaceCourse.SectionsObject, () => has_shade = true);
        m_game.FramesUntil(() => has_shade);
        model.SetRotateYShadow(0, 30, 0);
        // Set replaces the angle and Rotate adds to it: 30 + 15 = 45.
        model.RotateYShadow(0, 15, 0);
        Assert.Equal(45, model.RaceCourse.GetAmbientShadowPlane()!.Transform.Angles.Y, 0.01f);
        // Without a target the plane is removed at once; no frame passes before the next line
        // checks it.
        model.CreateShadow(target: null, on_finished: null);
        Assert.Null(model.RaceCourse.GetAmbientShadowPlane());
        model.RemoveCourseAllSections();
    }

    [Fact]
    public void An_open_course_runs_out_unseen_and_skips_what_is_no_piece()
    {
        Section[] built = Build(Record([Gate, -1, Curve, 30199900, Long]));
        // -1 and 30199900 leave no piece behind, so three of the five ids remain. Three long
        // straights follow them as the run-out, and the next check shows that none of their
        // renderers is on.
        Assert.Equal([Gate, Curve, Long, Long, Long, Long], built.Select(piece => piece.SectionData!.itemId));
        Assert.Equal(
            [true, true, true, false, false, false],
            built.Select(piece => piece.GetComponentsInChildren<Renderer>().Any(renderer => renderer.Enabled))
        );
        // The start slope comes before the first piece, so it is put in front and its joint is
        // checked as well.
        AssertJoined([m_course.GetStartSlopeSection()!, .. built], is_ring: false);
    }

    [Fact]
    public void A_piece_carries_one_prop_and_a_pillar_reaches_the_ground()
    {
        CourseRecord record = Record([Gate, Up, Long, Down]);
        // The four pieces have the indices 0 to 3. Of the four props only the first is kept: the
        // second wants a place already taken, 4 lies behind the last piece and -1 before the
        // first.
        record.accessoryList = [.. new[] { 2, 2, 4, -1 }.Select(index => new CourseAccessory { index = index, itemId = Pillar })];
        Build(record);
        PropObject pillar = Assert.Single(m_course.PropManageList.GetAttachedList());
        Bounds bounds = HierarchicalAABB.CalculateBoundVolume(
            pillar.Transform.GetChild(0).GameObject,
            is_world: true,
            ExcludeHierarchicalAABB.TAG
        );
        // The lower edge of the visible pillar must meet the height of the ground, whatever the
        // height of the piece that carries it.
        Assert.Equal(m_course.GetBackGround()!.Transform.Position.Y, bounds.Min.Y, 0.002f);
    }

    [Fact]
    public void No_wall_of_the_last_bend_stands_on_the_start_slope_while_machines_wait()
    {
        Section[] built = Build(Record(s_short_oval));
        Assert.True(HasWallOnSlope());
        // The 2 is matched by the two calls below: the wall stays away after the first and comes
        // back only after the second.
        m_course.OnReadyMachineRail(2);
        Assert.False(HasWallOnSlope());
        m_course.OnReadyEndOutStartSection();
        Assert.False(HasWallOnSlope());
        m_course.OnReadyEndOutStartSection();
        Assert.True(HasWallOnSlope());

        bool HasWallOnSlope()
        {
            MeshFilter bend = built[^1].SectionModelObject!.GetComponent<MeshFilter>()!;
            // Vectors are multiplied from the left, so this leads from the bend to the world and
            // from there into the space of the slope's start point.
            Matrix4x4 to_slope = bend.Transform.LocalToWorld * m_course.GetStartSlopeSection()!.GetStartPoint().WorldToLocal;
            // Goes through the indices, not the positions, so that only corners still used by a
            // triangle count. The box is 0.3 wide around the middle, 0.3 long and open upwards.
            return Array.Exists(bend.Mesh!.Indices, corner =>
                Vector3.Transform(bend.Mesh.Positions[corner], to_slope) is { X: > -0.15f and < 0.15f, Y: > 0, Z: > 0 and < 0.3f }
            );
        }
    }

    [Fact]
    public void Track_that_crosses_close_above_the_start_slope_stays_whole()
    {
        Section[] built = Build(Record(s_short_oval));
        Section bridge = built[1];
        Section slope = m_course.GetStartSlopeSection()!;
        // Puts a piece 0.12 above the slope and turned like it, so it crosses the slope's space
        // without being the last bend.
        bridge.Transform.SetPositionAndRotation(slope.Transform.Position + new Vector3(0, 0.12f, 0), slope.Transform.Rotation);
        MeshFilter shown = bridge.SectionModelObject!.GetComponent<MeshFilter>()!;
        Mesh? whole = shown.Mesh;
        m_course.OnReadyMachineRail(2);
        // Compared by reference: the piece must keep the very same mesh, not an equal copy.
        Assert.Same(whole, shown.Mesh);
    }

    [Fact]
    public void A_scenery_that_follows_another_is_what_paint_mirrors()
    {
        // The texture from before any scenery, which has to be back once the course is cleared.
        Texture? before = ShaderUtility.GetGlobalTexture(ResourceUtility.EnvTexturePropertyID);
        foreach (int id in new[] { Shop, Stadium })
        {
            IHandle load = CourseBuilder.CreateBGASync(id)!;
            m_game.FramesUntil(() => load.HasDone);
            // The new scenery has set its texture by the time loading ends, before it is handed to
            // the course.
            Texture? own = ShaderUtility.GetGlobalTexture(ResourceUtility.EnvTexturePropertyID);
            Assert.NotSame(before, own);
            m_course.SetBackGround((GameObject)load.Result!);
            m_game.Wait(1);
            // On the second turn SetBackGround replaces the first scenery. Its going must not take
            // away the texture that the new one has set.
            Assert.Same(own, ShaderUtility.GetGlobalTexture(ResourceUtility.EnvTexturePropertyID));
        }
        m_course.Clear();
        m_game.Wait(1);
        Assert.Same(before, ShaderUtility.GetGlobalTexture(ResourceUtility.EnvTexturePropertyID));
        Assert.Equal(Color.Clear, m_game.App.Drawing.Globals.GetColor("_SceneryBase"));
    }

    [Fact]
    public void A_tint_goes_and_leaves_each_part_its_own_colour()
    {
        const int Paint = 3;
        Section[] built = Build(Record([Gate, Long]));
        SectionSubColorProperty part = built[0].AddComponent<SectionSubColorProperty>();
        // A part of the model, as a template would name it.
        MeshRenderer sign = new GameObject("sign").AddComponent<MeshRenderer>();
        sign.Transform.SetParent(built[0].SectionModelObject!.Transform);
        sign.Properties = built[0].PropertyBlock;
        // The fields are private, so reflection fills them in. It happens before the next frame
        // runs, so the component finds its target and colour on its first update.
        foreach ((string field, object value) in new (string, object)[] { ("m_target_node_name", "sign"), ("m_color_id", Paint) })
            typeof(SectionSubColorProperty).GetField(field, BindingFlags.Instance | BindingFlags.NonPublic)!.SetValue(part, value);
        m_game.Wait(1);
        Renderer Track(int i) => built[i].GetComponentInChildren<Renderer>()!;
        Color? Shown(Renderer renderer) => renderer.Properties!.GetColor(ResourceUtility.ColorPropertyID);
        // Kept from before the tint, to see that the same material comes back and not a copy.
        Material own = Track(0).Material!;

        SectionColorChanger[] tints = [built[0].AddComponent<SectionColorChanger>(), built[1].AddComponent<SectionColorChanger>()];
        // A hue of 2/3 is blue; with a saturation of 0.5 and a value of 1, red and green rise to 1
        // x (1 - 0.5) = 0.5. That gives the 0.5, 0.5, 1 expected below.
        tints[0].ChangeColorHSV(2 / 3f, 0.5f, 1);
        m_game.Wait(1);
        Assert.Equal(new Color(0.5f, 0.5f, 1, 0.4f).Packed, Shown(sign)!.Value.Packed);
        // The second changer was given no colour and shows the default, so the tint of one piece
        // doesn't reach its neighbour.
        Assert.Equal(SectionColorChanger.DEFAULT_COLOR, Shown(Track(1)));

        EngineObject.Destroy(tints[0]);
        m_game.Wait(1);
        Assert.Same(own, Track(0).Material);
        // The other changer is still at work, so removing the first must not destroy the material
        // its piece uses.
        Assert.False(Track(1).Material!.IsDestroyed);
        Assert.True(ResourceUtility.GetColor(Paint, out Color paint, out _));
        // The sign goes back to its own paint, the track to no tint. Resetting the whole piece to
        // one colour would fail here.
        Assert.Equal((paint, Color.Clear), (Shown(sign), Shown(Track(0))));
    }
}
