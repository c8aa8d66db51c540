using System.Runtime.InteropServices;

namespace Orchado;

/// <summary>Turns the system's requests to end (shutdown, Ctrl+C, a closed terminal) into the same way out as closing the window.</summary>
internal sealed class EndSignals : IDisposable
{
    private readonly PosixSignalRegistration[] _registrations;

    /// <param name="onEnd">Called on another thread.</param>
    public EndSignals(Action onEnd) =>
        _registrations = [.. ((PosixSignal[])[PosixSignal.SIGTERM, PosixSignal.SIGINT, PosixSignal.SIGHUP]).Select(signal => PosixSignalRegistration.Create(signal, context =>
        {
            context.Cancel = true;
            onEnd();
        }))];

    public void Dispose() => Array.ForEach(_registrations, registration => registration.Dispose());
}
