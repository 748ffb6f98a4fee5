/*
 * Checks the light effects of a machine and the strength of its dust. The constructor packs one
 * light node and a LaserEffectData that uses it for both awakening and trail, then mounts the pack
 * and loads the data as the game would. Controller sets up and plays a laser for a lane, with the
 * colour tags that parts would bring, and TrailColor reads back what the trail was given.
 */
using Tavrin.Client.Race;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Race;

public sealed class MachineEffectTests : ClientTest
{
    private readonly LaserEffectData m_data;

    public MachineEffectTests()
    {
        App.AddComponentAssembly(typeof(LaserEffectData).Assembly);
        var light = new NodeData { Name = "light" };
        light.Add("TrailRenderer");
        light.Add("ParticleEffect");
        var pack = new AssetPackWriter();
        pack.Add("light", light);
        // The list has one colour, red, for lane 1 alone. Position 150 comes before 200 in
        // priority.
        pack.Add(
            "data",
            new ObjectData { Type = nameof(LaserEffectData) }
                .With("m_awakening_effect", new AssetRef("light"))
                .With("m_trail_effect", new AssetRef("light"))
                .With("m_color_list", new[] { Color.Parse("FF0000") })
                .With("m_position_priority_list", new[] { 150, 200 })
        );
        App.Assets.Mount(AssetPack.Open("effects", pack.ToArray()));
        m_data = App.Assets.Load<LaserEffectData>("data")!;
    }

    private static LaserEffectColorTag Tag(int position, string color)
    {
        LaserEffectColorTag tag = new GameObject("tag").AddComponent<LaserEffectColorTag>();
        // The colour is a private field that a model would fill, so it is set by reflection.
        typeof(LaserEffectColorTag)
            .GetField("m_effect_color", System.Reflection.BindingFlags.Instance | System.Reflection.BindingFlags.NonPublic)!
            .SetValue(tag, Color.Parse(color));
        tag.SettingPosition = position;
        return tag;
    }

    private LaserEffectController Controller(int lane, params LaserEffectColorTag[] tags)
    {
        LaserEffectController controller = new GameObject("laser").AddComponent<LaserEffectController>();
        controller.SetUp(m_data, lane, [], tags);
        controller.Play();
        return controller;
    }

    private static string TrailColor(LaserEffectController controller)
    {
        Color color = controller.GetComponentsInChildren<TrailRenderer>()[1].Color; // the second effect is the trail
        return $"{color.R} {color.G} {color.B}";
    }

    [Fact]
    public void The_trail_takes_the_colour_of_the_part_that_comes_first()
    {
        Assert.Equal("1 0 0", TrailColor(Controller(1)));
        Assert.Equal("0 0 0", TrailColor(Controller(4))); // no colour for this lane
        // 150 beats 200 although its tag comes later, and of the two tags at 150 the first wins.
        Assert.Equal("0 0 1", TrailColor(Controller(1, Tag(200, "00FF00"), Tag(150, "0000FF"), Tag(150, "FFFFFF"))));
        Assert.Equal("0 1 0", TrailColor(Controller(1, Tag(20, "0000FF"), Tag(21, "00FF00")))); // neither is listed: the last
    }

    [Fact]
    public void A_second_awakening_makes_the_first_last_longer()
    {
        LaserEffectController controller = Controller(1);
        ParticleEffect flare = controller.GetComponentsInChildren<ParticleEffect>()[0];
        // A looping flare emits until the controller stops it, so the end of emission marks the
        // end of the awakening.
        flare.IsLooping = true;
        flare.PerSecond = 1;
        controller.InvokeAwakeningEffect(0.5f, []);
        double begun = App.Clock.Time;
        while (App.Clock.Time - begun < 0.25)
            App.RunFrame();
        controller.InvokeAwakeningEffect(0.5f, []);
        while (flare.IsEmitting)
            App.RunFrame();
        // The second call comes at 0.25 s, yet the end is at 0.5 + 0.5 = 1 s rather than 0.75: the
        // durations add up.
        Assert.Equal(1, App.Clock.Time - begun, 1);
    }

    /// <summary>
    /// With limits 1 and 3, speed 2 lies halfway, (2 - 1) / (3 - 1) = 0.5, and speeds outside are
    /// held to 0 or 1. The running value is the square root of that, 0.7071.
    /// </summary>
    [Theory, InlineData(0.5f, 0, 0), InlineData(2, 0.5f, 0.7071f), InlineData(4, 1, 1)]
    public void Dust_grows_with_speed(float speed, float landing, float running)
    {
        var pack = new AssetPackWriter();
        var speeds = new StructData([("m_min_speed", 1f), ("m_max_speed", 3f)]);
        pack.Add("speeds", new ObjectData { Type = nameof(MachineEffectDataObject) }.With("m_one_shot_data", speeds));
        App.Assets.Mount(AssetPack.Open("speeds", pack.ToArray()));
        MachineEffectDataObject.SpeedThresholdData data = App.Assets.Load<MachineEffectDataObject>("speeds")!.OneShotData;
        Assert.Equal(landing, MachineEffectPlayer.LandingBias(speed, data), 3);
        // RunningBias takes the speed squared, LandingBias the plain speed.
        Assert.Equal(running, MachineEffectPlayer.RunningBias(speed * speed, data), 3);
    }
}
