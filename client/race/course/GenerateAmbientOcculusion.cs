using System.Collections;
using System.Numerics;

namespace Tavrin.Client.Race;

public sealed class GenerateAmbientOcculusion : Component
{
    public AmbientPlane? TargetPlane { get; set; }
    public Transform? MeshParent { get; set; }
    public bool IsFinished { get; private set; }

    public IEnumerator Generate(Vector3 offset_pos)
    {
        yield return null;
        IsFinished = true;
    }
}
