using System.Diagnostics;
using System.Runtime.ExceptionServices;
using Quenza.Core.ErrorHandling;

namespace Quenza.Core.Util;

/// <summary>What a process has written and how it ended.</summary>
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

    /// <summary>What kept the process from running; none after a normal run.</summary>
    public Exception? Exception { get; set; }

    /// <summary>The output and then the errors, each trimmed and ended with a line break.</summary>
    public string? CombinedOutput { get; set; }
}

/// <summary>Runs other programs and waits for their end.</summary>
public static class CommandLine
{
    /// <summary>The longest argument text.</summary>
    public const int kMaxCommandLine = 1536;

    public static CommandLineResults Run(string command, string arguments) => RunSpecific(command, arguments, false);

    /// <summary>Runs a program; what goes wrong is in the results and never thrown.</summary>
    public static CommandLineResults RunSpecific(string command, string arguments, bool showCmdWindow)
    {
        const string TooLong = "Command line argument string is too long!";
        ArgumentNullException.ThrowIfNull(arguments);
        if (!Preconditions.True(arguments.Length <= kMaxCommandLine, TooLong))
        {
            return new CommandLineResults(new ArgumentException(TooLong));
        }

        try
        {
            return RunProcess(new ProcessStartInfo(command, arguments)
            {
                UseShellExecute = false,
                RedirectStandardOutput = true,
                RedirectStandardError = true,
                CreateNoWindow = !showCmdWindow,
            });
        }
        catch (Exception e)
        {
            return new CommandLineResults(e);
        }
    }

    /// <summary>Runs a program and throws its output when it fails.</summary>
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

    private static CommandLineResults RunProcess(ProcessStartInfo start)
    {
        using var process = Process.Start(start)!;

        // Both at once: a process that fills one channel waits until somebody reads it.
        var errors = process.StandardError.ReadToEndAsync();
        var output = process.StandardOutput.ReadToEnd();
        var errorText = errors.GetAwaiter().GetResult();
        process.WaitForExit();
        return new CommandLineResults(process.ExitCode, output, errorText, Trimmed(output) + Trimmed(errorText));
    }

    private static string Trimmed(string text) => text.Length == 0 ? "" : text.Trim('\n', '\r') + Environment.NewLine;
}
