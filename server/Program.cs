Console.WriteLine("the server is not built yet"); return 1;
