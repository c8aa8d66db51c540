using System.ComponentModel;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>What developers can try out of the world around the game.</summary>
internal sealed class OutsidePage : INotifyPropertyChanged
{
    private const string Outside = "World outside";
    private const int First = -1;

    event PropertyChangedEventHandler? INotifyPropertyChanged.PropertyChanged
    {
        add { }
        remove { }
    }

    /// <summary>Shows all parts of the house style over the running farm, page by page.</summary>
    [Category(Outside)]
    public void ShowHouseStyle() => Sampler.Open();

    /// <summary>Covers the game for half a minute.</summary>
    [Category(Outside)]
    [SortPriority(First)]
    public void OpenPracticeCover() => PracticeCover.Open();
}
