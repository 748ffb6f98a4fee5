namespace Tavrin.Engine;

/// <summary>What can go wrong with an answer on its way, for runs that try it. All but the first two happen after the server has done its
/// work.</summary>
public enum WebFault
{
    None,
    Refused,
    NeverSent,
    NeverCame,
    Half,
    Empty,
    Garbled,
}
