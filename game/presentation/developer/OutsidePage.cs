using System.ComponentModel;

namespace Vrelworks.Orchado;

/// <summary>What developers can try out of the world around the game.</summary>
internal sealed class OutsidePage : INotifyPropertyChanged
{
    private const string Outside = "World outside";

    event PropertyChangedEventHandler? INotifyPropertyChanged.PropertyChanged
    {
        add { }
        remove { }
    }

    /// <summary>Covers the game for half a minute.</summary>
    [Category(Outside)]
    public void OpenPracticeCover() => PracticeCover.Open();
}
