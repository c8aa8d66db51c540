using System.Text;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>What the program tells in place of playing, or why it cannot go on.</summary>
internal static unsafe class Notice
{
    private const int LongestLine = 72;

    /// <summary>Tells why the program cannot go on: in a box on the screen, and always on the error output.</summary>
    public static void Show(string sentence)
    {
        Write(Console.Error, sentence);
        if (!EndSignals.HaveCome)
        {
            ShowBox(sentence, SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR);
        }
    }

    /// <summary>Answers somebody who has typed a command, where he looks. On Windows the program has no terminal, so a box answers there.</summary>
    public static void Answer(string text, bool isError)
    {
        Write(isError ? Console.Error : Console.Out, text);
        if (OperatingSystem.IsWindows())
        {
            ShowBox(text, isError ? SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR : SDL_MessageBoxFlags.SDL_MESSAGEBOX_INFORMATION);
        }
    }

    private static void Write(TextWriter output, string text)
    {
        try
        {
            output.WriteLine(text);
        }
        catch (IOException)
        {
            // Its disk is full; a box needs none.
        }
    }

    private static void ShowBox(string text, SDL_MessageBoxFlags kind)
    {
        try
        {
            SDL_ShowSimpleMessageBox(kind, "Orchado", OperatingSystem.IsLinux() ? Wrapped(text) : text, null);
        }
        catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException or BadImageFormatException)
        {
            // The library that would show the box is what is missing; the error output has the sentence.
        }
    }

    /// <summary>On Linux the box is as wide as its longest line. Other systems break the lines themselves.</summary>
    private static string Wrapped(string sentence)
    {
        var lines = new StringBuilder();
        var length = 0;
        foreach (var word in sentence.Split(' '))
        {
            if (length > 0 && length + word.Length >= LongestLine)
            {
                lines.Append('\n');
                length = 0;
            }
            else if (length > 0)
            {
                lines.Append(' ');
            }

            lines.Append(word);
            length += word.Length + 1;
        }

        return lines.ToString();
    }
}
