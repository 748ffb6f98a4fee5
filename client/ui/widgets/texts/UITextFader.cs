/*
 * Counts finished characters in OnUpdate and cuts the label's mesh to match in Change. Both share
 * the index and the fade time, and the label is marked dirty after each step so that its mesh
 * follows them. A changed text starts the reveal over.
 */
namespace Tavrin.Client.Ui;

/// <summary>Reveals a label character by character.</summary>
public sealed class UITextFader : Component, IMeshEffect
{
    private const int TEXT_VERTEX_SIZE = 6;

    [SceneData]
    private float m_char_fade_time = 0.1f;
    private Label? m_text_field;
    private string m_check_text = "";
    private int m_current_index;
    private float m_fade_time;

    /// <summary>Called when the whole text stands.</summary>
    public Action? OnEndFader { get; set; }

    protected override void OnEnabled()
    {
        m_text_field = GetComponent<Label>();
        Restart();
    }

    public void Restart()
    {
        m_check_text = m_text_field?.Text ?? "";
        m_current_index = 0;
        m_fade_time = 0;
        m_text_field?.MarkDirty();
    }

    public void StartAt(int index)
    {
        Restart();
        if (index > 0)
            m_current_index = index;
    }

    /// <summary>Shows everything without a call.</summary>
    public void Skip()
    {
        // With the index at the end, OnUpdate returns before it reaches OnEndFader.
        m_current_index = m_check_text.Length;
        m_text_field?.MarkDirty();
    }

    protected override void OnUpdate()
    {
        if (!m_text_field.IsAlive())
            return;
        if (m_text_field.Text != m_check_text)
            Restart();
        if (m_current_index >= m_check_text.Length)
            return;
        m_fade_time += App.Current.Clock.Delta;
        // With 0.1 seconds a character and 0.25 gathered, two characters are finished and 0.05
        // stays, which makes the next one half opaque.
        int advance = (int)MathF.Floor(m_fade_time / m_char_fade_time);
        if (advance != 0)
        {
            m_current_index = m_current_index + advance;
            m_fade_time = m_fade_time % m_char_fade_time;
        }
        m_text_field.MarkDirty();
        if (m_current_index >= m_check_text.Length)
            OnEndFader?.Invoke();
    }

    public void Change(List<UiVertex> triangles)
    {
        // At index 3 the vertices 18 to 23 belong to the character being faded in; those from 24
        // on are removed and those before 18 stay as they are.
        int start = m_current_index * TEXT_VERTEX_SIZE,
            end = start + TEXT_VERTEX_SIZE;
        if (end < triangles.Count)
            triangles.RemoveRange(end, triangles.Count - end);
        for (int i = start; i < Math.Min(end, triangles.Count); i++)
        {
            UiVertex v = triangles[i];
            triangles[i] = v with { Color = v.Color with { A = Math.Clamp(m_fade_time / m_char_fade_time * v.Color.A, 0, 1) } };
        }
    }
}
