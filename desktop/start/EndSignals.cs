using System.Runtime.InteropServices;

namespace Orchado;

/// <summary>Turns the system's requests to end (shutdown, Ctrl+C, a closed terminal) into the same way out as closing the window.</summary>
internal sealed class EndSignals : IDisposable
{
    private readonly PosixSignalRegistration[] _registrations;
    private static volatile bool _haveCome;

    /// <param name="onEnd">Called on another thread.</param>
    public EndSignals(Action onEnd) =>
        _registrations = [.. ((PosixSignal[])[PosixSignal.SIGTERM, PosixSignal.SIGINT, PosixSignal.SIGHUP]).Select(signal => PosixSignalRegistration.Create(signal, context =>
        {
            context.Cancel = _haveCome = true;
            onEnd();
        }))];

    /// <summary>Whether the system ends the program. Nobody can be asked anything then.</summary>
    public static bool HaveCome => _haveCome;

    public void Dispose() => Array.ForEach(_registrations, registration => registration.Dispose());
}
