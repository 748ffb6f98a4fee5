/*
 * Walks the scene flow with empty scenes and sound banks to check which piece is current and which
 * sheets are held. The constructor stores the table and banks and then starts from the boot scene.
 * The tests move on through scene objects and let Settle finish each change before they ask
 * SoundUtility and SoundStock.
 */
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Shell;

/// <summary>Music and sheets follow the scenes.</summary>
public sealed class SoundTests : ShellTest
{
    /// <summary>
    /// The assets go in before Start, because Start already brings up scenes that look for them.
    /// </summary>
    public SoundTests()
    {
        App.Assets.Put("Sound/Sheets", new TextAsset("""{"0":"Music_0","1":"Music_1","5":"Music_5"}"""u8.ToArray()));
        foreach (string sheet in (string[])["OutGame", "BBSE", "Music_0", "Music_1", "Music_5"])
            App.Assets.Put("Sound/" + sheet, new TextAsset(Bank(sheet)));
        Start();
    }

    private static byte[] Bank(string sheet) => new SoundBank { Sheet = sheet }.ToArray();

    /// <summary>
    /// The base constructor reaches this through PutScene before the constructor body of this class
    /// has run, so it must not rely on anything set there.
    /// </summary>
    protected override IEnumerable<ComponentData> ComponentsOf(SceneID id) =>
        id != SceneID.Resident
            ? base.ComponentsOf(id)
            : base.ComponentsOf(id)
                .Concat([new ComponentData { Type = nameof(SoundStock) }, new ComponentData { Type = nameof(BGMPlayer) }]);

    [Fact]
    public void Music_follows_active_scenes_and_sheets_their_users()
    {
        Assert.True(SoundStock.HasCueSheet("OutGame"));
        Scene(SceneID.Boot).ChangeScene(SceneID.Title);
        Settle();
        Assert.Equal(0, SoundUtility.GetCurrentBgmID());
        Assert.True(SoundStock.HasCueSheet("Music_0"));
        Active.ChangeScene(SceneID.CourseEditTop);
        Settle();
        Assert.Equal(5, SoundUtility.GetCurrentBgmID());
        Active.OpenScene(SceneID.OptionTop); // keeps what plays
        Settle();
        Assert.Equal(5, SoundUtility.GetCurrentBgmID());
        Frames(60);
        Assert.False(SoundStock.HasCueSheet("Music_0"));
        Active.FadeScene(SceneID.Race);
        Settle();
        Assert.True(SoundStock.HasCueSheet("BBSE"));
        Active.FadeScene(SceneID.Pitbox);
        Settle();
        Assert.False(SoundStock.HasCueSheet("BBSE"));
        Assert.True(SoundStock.HasCueSheet("OutGame"));
    }

    /// <summary>
    /// The table has no entry 4711, so the sheet of entry 1 is held, yet the current number stays
    /// the one asked for.
    /// </summary>
    [Fact]
    public void A_number_without_a_piece_plays_the_home_screens()
    {
        SoundUtility.PlayBGM(4711);
        Assert.Equal(4711, SoundUtility.GetCurrentBgmID());
        Assert.True(SoundStock.HasCueSheet("Music_1"));
    }

    [Fact]
    public void Without_its_sheet_nothing_plays() => Assert.Equal(-1, SoundUtility.PlayMenuSE("Nowhere", 1));
}
