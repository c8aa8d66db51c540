using System.Diagnostics;

namespace Play;

/// <summary>
/// Runs the command-line tools that control the mouse and keyboard (xdotool) and take screenshots (ImageMagick's import).
/// </summary>
internal static class CommandLineTool
{
    /// <summary>Runs a program until it ends, and returns its output.</summary>
    public static byte[] Run(string screen, string program, params string[] arguments)
    {
        using var process = Start(screen, program, arguments);
        var output = new MemoryStream();
        process.StandardOutput.BaseStream.CopyTo(output);
        process.WaitForExit();
        return output.ToArray();
    }

    public static Process Start(string screen, string program, params string[] arguments)
    {
        var start = new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true, RedirectStandardError = true };
        start.Environment["DISPLAY"] = screen;
        try
        {
            return Process.Start(start)!;
        }
        catch (System.ComponentModel.Win32Exception e)
        {
            throw new InvalidOperationException(
                $"{program} cannot be run ({e.Message}). Debian: apt install xvfb openbox sway xdotool imagemagick", e);
        }
    }
}
