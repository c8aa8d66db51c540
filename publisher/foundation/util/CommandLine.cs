using System.Diagnostics;
using System.Runtime.ExceptionServices;
using Quenza.Core.ErrorHandling;

namespace Quenza.Core.Util;

/// <summary>The output and exit code of a process.</summary>
public class CommandLineResults
{
    public CommandLineResults(int exitCode, string stdout, string stderr, string combinedOutput)
    {
        ExitCode = exitCode;
        StdOut = stdout;
        StdErr = stderr;
        CombinedOutput = combinedOutput;
    }

    public CommandLineResults(Exception exception) => Exception = exception;

    public int ExitCode { get; set; }

    public string? StdOut { get; set; }

    public string? StdErr { get; set; }

    /// <summary>The exception that prevented the process from running, or null.</summary>
    public Exception? Exception { get; set; }

    /// <summary>The standard output followed by the error output, each trimmed and ending with a line break.</summary>
    public string? CombinedOutput { get; set; }
}

/// <summary>Runs other programs and waits until they exit.</summary>
public static class CommandLine
{
    /// <summary>The maximum length of the command-line arguments passed to a program, in characters.</summary>
    public const int kMaxCommandLine = 1536;

    public static CommandLineResults Run(string command, string arguments) => RunSpecific(command, arguments, showCmdWindow: false);

    /// <summary>Runs a program. If this fails, the exception is returned in the results instead of being thrown.</summary>
    /// <exception cref="ArgumentNullException"><paramref name="arguments"/> is null.</exception>
    public static CommandLineResults RunSpecific(string command, string arguments, bool showCmdWindow)
    {
        const string TooLongMessage = "Command line argument string is too long!";
        ArgumentNullException.ThrowIfNull(arguments);
        if (!Preconditions.True(arguments.Length <= kMaxCommandLine, TooLongMessage))
        {
            return new CommandLineResults(new ArgumentException(TooLongMessage));
        }

        try
        {
            var startInfo = new ProcessStartInfo(command, arguments)
            {
                UseShellExecute = false,
                RedirectStandardOutput = true,
                RedirectStandardError = true,
                CreateNoWindow = !showCmdWindow,
            };
            return RunProcess(startInfo);
        }
        catch (Exception e)
        {
            return new CommandLineResults(e);
        }
    }

    /// <summary>Runs a program. Throws an exception if the program cannot be run, or if its exit code is not 0.</summary>
    /// <remarks>If the exit code is not 0, the exception's message is the program's output.</remarks>
    public static CommandLineResults RunAndThrowOnError(string command, string arguments)
    {
        var results = Run(command, arguments);
        if (results.ExitCode != 0)
        {
            throw new InvalidOperationException(results.CombinedOutput);
        }

        if (results.Exception != null)
        {
            ExceptionDispatchInfo.Throw(results.Exception);
        }

        return results;
    }

    private static CommandLineResults RunProcess(ProcessStartInfo startInfo)
    {
        using var process = Process.Start(startInfo)!;

        // Reads both streams at the same time, because a process blocks when one of its output buffers is full.
        var errorTask = process.StandardError.ReadToEndAsync();
        var standardOutput = process.StandardOutput.ReadToEnd();
        var errorOutput = errorTask.GetAwaiter().GetResult();
        process.WaitForExit();

        var combinedOutput = TrimLineBreaks(standardOutput) + TrimLineBreaks(errorOutput);
        return new CommandLineResults(process.ExitCode, standardOutput, errorOutput, combinedOutput);
    }

    private static string TrimLineBreaks(string text) => text.Length == 0 ? "" : text.Trim('\n', '\r') + Environment.NewLine;
}
