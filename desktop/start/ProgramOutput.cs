using System.Text;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>Shows fatal errors and the output of command line options, in the terminal or in a message box.</summary>
internal static unsafe class ProgramOutput
{
    private const int MaxLineLength = 72;

    /// <summary>Writes a fatal error to standard error and shows it in a message box.</summary>
    public static void ShowError(string text)
    {
        Write(Console.Error, text);
        // A message box would delay the end of the process, which the system has requested.
        if (!TerminationSignals.WereReceived)
        {
            ShowMessageBox(text, SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR);
        }
    }

    /// <summary>
    /// Prints the output of a command line option. On Windows, the program has no terminal, so a message box appears as well.
    /// </summary>
    public static void Print(string text, bool isError)
    {
        var output = isError ? Console.Error : Console.Out;
        Write(output, text);
        if (OperatingSystem.IsWindows())
        {
            var messageBoxKind = isError ? SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR : SDL_MessageBoxFlags.SDL_MESSAGEBOX_INFORMATION;
            ShowMessageBox(text, messageBoxKind);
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
            // The output may be redirected to a full disk. The message box still works.
        }
    }

    private static void ShowMessageBox(string text, SDL_MessageBoxFlags kind)
    {
        try
        {
            SDL_ShowSimpleMessageBox(kind, "Orchado", OperatingSystem.IsLinux() ? WrapLines(text) : text, null);
        }
        catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException or BadImageFormatException)
        {
            // SDL itself is missing, so there is no message box. The text has already been printed.
        }
    }

    /// <summary>Wraps long lines, because the message box on Linux is as wide as its longest line.</summary>
    private static string WrapLines(string text)
    {
        var wrappedText = new StringBuilder();
        var lineLength = 0;
        foreach (var word in text.Split(' '))
        {
            if (lineLength > 0 && lineLength + word.Length >= MaxLineLength)
            {
                wrappedText.Append('\n');
                lineLength = 0;
            }
            else if (lineLength > 0)
            {
                wrappedText.Append(' ');
            }

            wrappedText.Append(word);
            lineLength += word.Length + 1;
        }

        return wrappedText.ToString();
    }
}
