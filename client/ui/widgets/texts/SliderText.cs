/*
 * Writes the slider's value into a label with two decimals at each change, and lets the label be
 * seen only from pointer down to pointer up.
 */
namespace Tavrin.Client.Ui;

/// <summary>Shows the value of the slider beside it while it is held.</summary>
public sealed class SliderText : Component, IPointerDown, IPointerUp
{
    [SceneData]
    public Label? ValueText;
    private Slider? m_parent;

    protected override void OnCreated()
    {
        m_parent = GetComponent<Slider>();
        if (!ValueText.IsAlive() || m_parent is null)
            return;
        ValueText.Enabled = false;
        m_parent.Changed.AddListener(Write);
        // Changed reports only later changes, so the starting value is written here.
        Write(m_parent.Value);
    }

    private void Write(float value)
    {
        if (ValueText.IsAlive())
            ValueText.Text = value.ToString("F2");
    }

    public void OnPointerDown(PointerEvent e)
    {
        if (ValueText.IsAlive())
            ValueText.Enabled = true;
    }

    public void OnPointerUp(PointerEvent e)
    {
        if (ValueText.IsAlive())
            ValueText.Enabled = false;
    }
}
