namespace Nexo;

/// <summary>Room on the disk that is held for the day on which the disk is full; the file in it means nothing. Any thread.</summary>
internal sealed class DiskReserve(string path)
{
    private const int Step = 64 << 10;
    private readonly Lock _gate = new();
    private long _length = File.Exists(path) ? new FileInfo(path).Length : 0;

    /// <summary>Holds so much room, or as much of it as the disk has.</summary>
    public void Hold(long length)
    {
        lock (_gate)
        {
            if (_length < length)
            {
                Grow(length);
            }
        }
    }

    /// <summary>Gives back room for so many bytes; false when less than the rest would remain.</summary>
    public bool Release(long bytes, long rest)
    {
        lock (_gate)
        {
            return _length - bytes - Step >= rest && Shrink(_length - bytes - Step);
        }
    }

    /// <summary>Gives the whole reserve back to the disk.</summary>
    public void Release()
    {
        lock (_gate)
        {
            Shrink(0);
        }
    }

    private void Grow(long length)
    {
        try
        {
            using var file = File.Exists(path) ? OwnerFile.Open(path) : OwnerFile.Create(path);

            // A disk that packs its files would hold no room for zeros.
            var block = new byte[Step];
            Random.Shared.NextBytes(block);
            for (; _length < length; _length += Step)
            {
                RandomAccess.Write(file.SafeFileHandle, block, _length);
            }
        }
        catch (Exception e) when (PreferencesFile.IsRefusal(e))
        {
            // What could be had is held, but for a little that other files need.
            Shrink(Math.Max(0, _length - Step));
        }
    }

    private bool Shrink(long length)
    {
        try
        {
            using var file = OwnerFile.Open(path);
            RandomAccess.SetLength(file.SafeFileHandle, _length = length);
            return true;
        }
        catch (Exception e) when (PreferencesFile.IsRefusal(e))
        {
            _length = 0;
            return false;
        }
    }
}
