/*
 * Writes a label from each figure that a frame timer hands to OnCalculatedFPS, together with the
 * current resolution and a mark once memory has run low.
 */
using System.Globalization;

namespace Tavrin.Client.Shell;

/// <summary>Shows resolution and frames a second; red when they fall behind.</summary>
public sealed class DebugFPS : Component, IFPSTimer
{
    [SceneData]
    private Label m_display_fps = null!;
    /// <summary>
    /// Nothing sets it back: the mark stays as long as the component does.
    /// </summary>
    private bool m_is_low_memory;

    public void OnCalculatedFPS(float fps)
    {
        ApplicationSettings.Resolution resolution = ApplicationSettings.CurrentResolution;
        string text = fps.ToString("F2", CultureInfo.InvariantCulture);
        // Less than a whole frame short is let pass, and exactly one: with a target of 60, 59.0
        // gives 60 and stays plain, 58.9 gives 59 and turns red.
        if ((int)(fps + 1) < ApplicationSettings.CurrentTargetFPS)
            text = text.Red();
        m_display_fps.Text = $"{resolution.Width}x{resolution.Height} {text}" + (m_is_low_memory ? "\nLowMemory".Red() : "");
    }

    protected override void OnLowMemory() => m_is_low_memory = true;
}
