/*
 * Hands an address to the program with which each platform opens links, once it has proved to be
 * an absolute http or https one; others are dropped silently. Headless runs only log the host, and
 * a failed start goes to a callback that does nothing until it is set.
 */
using System.Diagnostics;

namespace Tavrin.Engine;

/// <summary>Opens addresses in the system's browser: http and https only.</summary>
public static class BrowserPage
{
    /// <summary>Tells the player that the system has no browser for this address.</summary>
    public static Action<string> NotOpened { get; set; } = static _ => { };

    public static void Open(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out Uri? uri) || uri.Scheme is not ("http" or "https"))
            return;
        if (App.Current.Options.IsHeadless)
        {
            Log.Info("would open " + uri.Host);
            return;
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
            // An argument of its own, with no shell between: an & in a query stays part of the
            // address.
            start.ArgumentList.Add(uri.AbsoluteUri);
            Process.Start(start)?.Dispose();
        }
        catch (Exception e) when (e is System.ComponentModel.Win32Exception or InvalidOperationException)
        {
            NotOpened(uri.AbsoluteUri);
        }
    }
}
