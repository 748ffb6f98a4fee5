/*
 * Checks how the footer splits a link into a scene name and numbers, how names and scene types are
 * matched, and how a shown number runs towards its new value. The methods tested are static and
 * take all they need as arguments, so the tests share no state.
 */
using Tavrin.Client.Menu;

namespace Tavrin.Tests.Client.Menu;

public sealed class LinkTests
{
    /// <summary>
    /// Numbers at the end become parameters and the rest is the name. A level counts after two
    /// numbers but is dropped after one, and a word such as beginner is dropped too. The last row
    /// keeps its digit as part of the name.
    /// </summary>
    [Theory]
    [InlineData("world_1010_2_lv3", "world", "1010 2 3")]
    [InlineData("world_1010_lv3", "world", "1010")]
    [InlineData("world_event_7", "world_event", "7")]
    [InlineData("exchange_shop_12", "exchange_shop", "12")]
    [InlineData("mission_beginner", "mission", "")]
    [InlineData("ugc_map_213108000", "ugc_map", "213108000")]
    [InlineData("custom_3", "custom", "3")]
    [InlineData("course_edit", "course_edit", "")]
    [InlineData("course_edit_2", "course_edit_2", "")]
    public void Links_carry_numbers(string link, string name, string parameters)
    {
        (string parsed, List<int> numbers) = Footer.ParseLink(link);
        Assert.Equal((name, parameters), (parsed, string.Join(' ', numbers)));
    }

    [Fact]
    public void Every_kind_of_link_has_its_name()
    {
        // Num closes the enum, so a type added before it needs an entry in the list as well.
        Assert.Equal((int)Footer.SceneNameType.Num, Footer.SceneNameList.Count);
        Assert.Equal(
            (Footer.SceneNameType.MachinePreview, Footer.SceneNameType.UgcMyStation, Footer.SceneNameType.Invalid),
            (Footer.GetSceneNameType("machine_preview"), Footer.GetSceneNameType("ugc_mystation"), Footer.GetSceneNameType(""))
        );
        Assert.Equal(
            ("evolution", "pvp_vs_result_win", ""),
            (
                Footer.GetSceneName(SceneID.InventoryList, Footer.SceneNameParam.Evolution),
                Footer.GetSceneName(SceneID.RaceResultHUD, Footer.SceneNameParam.PVP_WIN),
                Footer.GetSceneName(Footer.SceneNameType.Invalid)
            )
        );
    }

    [Fact]
    public void Numbers_run_half_of_the_way()
    {
        List<int> shown = [1000];
        // Each step is half the distance, rounded down but at least 1: 125 goes down by 62 to 63,
        // and 1 goes to 0. Without that least step the loop would never end.
        while (shown[^1] != 0)
            shown.Add(HeaderHUDRacerInfoScene.NextDisplayValue(0, shown[^1]));
        Assert.Equal([1000, 500, 250, 125, 63, 32, 16, 8, 4, 2, 1, 0], shown);
        // With nothing shown yet, the number starts at its goal.
        Assert.Equal(7, HeaderHUDRacerInfoScene.NextDisplayValue(7, shown: null));
    }
}
