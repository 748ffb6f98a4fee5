using System.Security.Cryptography;
using System.Text;

namespace Tavrin.Protocol;

/// <summary>
/// The name of a bundle on the asset server and on the device: 32 hexadecimal digits made of its folder, such as "Menu/Icon".
/// </summary>
public static class BundleLabel
{
    /// <summary>"Common/" in front says nothing more: it is where bundles lie when nothing else is said.</summary>
    public static string Of(string folder)
    {
        folder = folder.TrimStart('/');
        if (folder.StartsWith("Common/", StringComparison.Ordinal))
            folder = folder["Common/".Length..];
        return Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(folder)).AsSpan(0, 16));
    }
}
