using Tavrin.Protocol;

namespace Tavrin.Client.Network;

public sealed class ApiResponseCacheDictionary
{
    public bool TryGet(Type response_type, ApiTavrinRequest? request, out ApiTavrinResponse? response) { response = null; return false; }
    public void Add(Type response_type, ApiTavrinRequest? request, ApiTavrinResponse response) { }
    public void Discard(Type response_type) { }
    public void DiscardAll() { }
    public void DiscardOutdatedCache(Type response_type) { }
}
