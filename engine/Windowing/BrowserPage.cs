using System.Diagnostics;

namespace Tavrin.Engine;

/// <summary>Opens addresses in the system's browser: http and https only.</summary>
public static class BrowserPage
{
    public static bool Open(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out Uri? uri) || uri.Scheme is not ("http" or "https"))
            return false;
        if (App.Current.Options.IsHeadless)
        {
            Log.Info("would open " + uri.Host);
            return true;
        }
        try
        {
            var start = new ProcessStartInfo(
                OperatingSystem.IsMacOS() ? "open"
                : OperatingSystem.IsWindows() ? "explorer"
                : "xdg-open"
            )
            {
                UseShellExecute = false,
            };
            start.ArgumentList.Add(uri.AbsoluteUri);
            using var process = Process.Start(start);
            return process is not null;
        }
        catch (Exception e) when (e is System.ComponentModel.Win32Exception or InvalidOperationException)
        {
            return false;
        }
    }
}
