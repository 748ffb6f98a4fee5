using System.Collections;

namespace Tavrin.Client.Menu;

/// <summary>Nobody can be invited in this version: whoever opens it is answered in the next frame.</summary>
[SceneBehaviour]
public abstract class OptionInvites : Component
{
    [CalledOnSceneInitializeEnd]
    public void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        StartRoutine(Close());

        IEnumerator Close()
        {
            yield return null;
            scene.CloseSelfScene();
        }
    }
}

[SceneBehaviour]
public sealed class OptionInviteTop : OptionInvites;

[SceneBehaviour]
public sealed class OptionInvitedPerson : OptionInvites;
