using System.ComponentModel;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>What developers can do to the running game from the debug console.</summary>
public sealed partial class DebugOptions : INotifyPropertyChanged
{
    private DebugOptions()
    {
    }

    public event PropertyChangedEventHandler? PropertyChanged;

    public static DebugOptions? Current { get; private set; }

    /// <summary>Adds the page once the first scene stands; called before the engine starts.</summary>
    public static void Register() => GameLoop.AfterFirstScene(static () =>
    {
        Current = new DebugOptions();
        DebugConsole.Add(Current);
    });

    private void Set(ref int field, int value, string name)
    {
        field = value;
        PropertyChanged?.Invoke(this, new PropertyChangedEventArgs(name));
    }
}
