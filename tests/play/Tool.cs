using System.Diagnostics;

namespace Play;

/// <summary>Runs the programs that play the person: xdotool is the hand, ImageMagick's import the eye.</summary>
internal static class Tool
{
    /// <summary>Runs a program to its end and answers what it wrote.</summary>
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
            throw new InvalidOperationException($"{program} cannot be run ({e.Message}). Debian: apt install xvfb openbox sway xdotool imagemagick", e);
        }
    }
}
