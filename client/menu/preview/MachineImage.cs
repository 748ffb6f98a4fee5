/*
 * Asks a MachineImageCreator for a picture in the node's present size and shows it in the node's
 * RawImage. One request at most is pending here: a new one, a clear or the node's end cancels it.
 * The node owns the texture that it shows and destroys it when the next one arrives or when it
 * goes itself.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Shows a machine as a flat picture of the node's own size.</summary>
public sealed class MachineImage : Component
{
    [SceneData]
    private MachineImageCreator.MachineDirection m_machine_direction;
    private MachineImageCreator.QueueEntry? m_image_creator_queue_entry;
    private Texture? m_created_texture;

    public void SetMachineSetting(MachineImageCreator? creator, MachineSetting? setting, Action? end = null)
    {
        m_image_creator_queue_entry?.Cancel();
        m_image_creator_queue_entry = null;
        // By now the old request is withdrawn, but the old picture stays; end is not called.
        if (!creator.IsAlive() || setting is null || GetComponent<RawImage>() is not { } image || RectTransform is not { } place)
            return;
        m_image_creator_queue_entry = creator.CreateTexture(
            this,
            (int)place.Rect.Width,
            (int)place.Rect.Height,
            m_machine_direction,
            setting,
            picture =>
            {
                m_image_creator_queue_entry = null;
                Destroy(m_created_texture);
                GameObject.SetActive(true);
                image.Texture = m_created_texture = picture;
                end?.Invoke();
            }
        );
    }

    public void SetMachinePartsSettingList(MachineImageCreator? creator, List<MachinePartsSetting>? parts, Action? end = null) =>
        SetMachineSetting(creator, parts is null ? null : new MachineSetting { machinePartsSettingList = parts }, end);

    public void ClearMachine()
    {
        m_image_creator_queue_entry?.Cancel();
        m_image_creator_queue_entry = null;
        // Only hides the node: the texture is kept until the next picture arrives, which also
        // shows the node again.
        GameObject.SetActive(false);
    }

    protected override void OnDestroyed()
    {
        m_image_creator_queue_entry?.Cancel();
        Destroy(m_created_texture);
    }
}
