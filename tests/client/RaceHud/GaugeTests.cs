/*
 * Plays a single gauge, without the HUD scene around it, and checks the order of its callbacks and
 * where the bar ends. The test attaches its listeners before it starts the animation, then runs
 * frames until the end callback has been heard.
 */
using Tavrin.Engine;

namespace Tavrin.Tests.Client.RaceHud;

public sealed class GaugeTests : RaceHudTest
{
    private GaugeComponent Gauge()
    {
        GameObject season = EngineObject.Instantiate(
            App.Assets.Load<GameObject>("Scenes/RaceSeasonCupResultHUD")!
                .GetComponentInChildren<GaugeComponent>(includeInactive: true)!
                .GameObject,
            Root
        );
        season.SetActive(true);
        return season.GetComponent<GaugeComponent>()!;
    }

    [Fact]
    public void It_stops_at_each_range_until_it_may_go_on()
    {
        GaugeComponent gauge = Gauge();
        gauge.IsWaitInvokeEvnet = false;
        var heard = new List<string>();
        gauge.OnMaxGauge += _ => heard.Add("full");
        gauge.OnEndMaxGauge += running => heard.Add(running.Resume() ? "on" : "over");
        gauge.OnEnd += running => heard.Add(running.Resume() ? "?" : "end");
        // Going from 50 to 250 fills the ranges at 100 and 200, where Resume answers true both
        // times, and ends inside the third, where it answers false.
        gauge.StartGaugeAnimation(50, 250, 0.1f, [new(0, 100), new(100, 200), new(200, 300)]);
        FramesUntil(() => heard.Contains("end"));
        Assert.Equal("full on full on end", string.Join(' ', heard));
        RectTransform bar = gauge.GetComponentsInChildren<RectTransform>(true).First(static node => node.Name == "m_gauge_rect");
        // 250 lies halfway between 200 and 300, so the bar is at half its width.
        Assert.Equal((0.5f, 0f), (bar.LocalScale.X, bar.Rect.X));
    }
}
