using System.Runtime.InteropServices;

namespace Orchado;

/// <summary>
/// Quits the game normally when the system asks the process to end: at shutdown, on Ctrl+C or when the terminal is closed.
/// </summary>
internal sealed class TerminationSignals : IDisposable
{
    private static readonly PosixSignal[] Signals = [PosixSignal.SIGTERM, PosixSignal.SIGINT, PosixSignal.SIGHUP];
    private static volatile bool _wereReceived;
    private readonly PosixSignalRegistration[] _registrations;

    /// <param name="onReceived">Called on another thread.</param>
    public TerminationSignals(Action onReceived)
    {
        _registrations = Array.ConvertAll(Signals, signal => PosixSignalRegistration.Create(signal, HandleSignal));

        void HandleSignal(PosixSignalContext context)
        {
            // Without this, the system would end the process before the game is saved.
            context.Cancel = true;
            _wereReceived = true;
            onReceived();
        }
    }

    /// <summary>Whether the system has asked the program to end. If so, message boxes must no longer be shown.</summary>
    public static bool WereReceived => _wereReceived;

    public void Dispose() => Array.ForEach(_registrations, registration => registration.Dispose());
}
